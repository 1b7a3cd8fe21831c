import { reportCaught } from '../foundation/errors.ts'
import { setAudioSession } from './audioSession.ts'
import { requestDeviceAccess, type DeviceAccess } from './deviceAccess.ts'

export interface Recording {
  pause(): void
  /** Goes on where it was paused. */
  resume(): void
  /** What was recorded before a pause, to within a second. It can be played by itself. */
  getSoFar(): Promise<Blob>
  /** Ends it for good, and frees the microphone. Answers all that was recorded. */
  finish(): Promise<Blob>
  /** Also because the phone has taken the microphone away. */
  hasEnded(): boolean
  /** An iPhone records silence during a call or an alarm. */
  isMuted(): boolean
  /** How loud it is right now, from 0 to 1. */
  getLevel(): number
}

export interface Microphone {
  /** Asks the member where the phone wants it. */
  requestAccess(): Promise<DeviceAccess>
  /** Starts at once. Nothing without access. */
  record(): Promise<Recording | undefined>
}

export const microphone: Microphone = {
  requestAccess: () => requestDeviceAccess('audio'),
  async record() {
    let stream: MediaStream | undefined
    try {
      stream = await listen()
      return record(stream)
    } catch (error) {
      if (stream) release(stream)
      reportCaught(error, 'The microphone does not record')
      return undefined
    }
  },
}

function listen() {
  // The player that has just been left may still count as playing.
  setAudioSession('auto')
  return navigator.mediaDevices.getUserMedia({ audio: true })
}

const release = (stream: MediaStream) => stream.getTracks().forEach((track) => track.stop())

/** What every phone can play, then what is left to browsers that cannot write it. */
const TYPES = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4', 'audio/webm']

/** In milliseconds. Without pieces, some browsers hand nothing over before the end. */
const PIECE = 500

function record(stream: MediaStream): Recording {
  const recorder = new MediaRecorder(stream, {
    mimeType: TYPES.find((type) => MediaRecorder.isTypeSupported(type)),
    audioBitsPerSecond: 64_000,
  })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  // It also ends by itself, when the phone takes the microphone away.
  const soFar = () => new Blob(pieces, { type: recorder.mimeType.split(';')[0] })
  const recorded = new Promise<Blob>((resolve) => {
    recorder.onstop = () => resolve(soFar())
  })
  const meter = meterOf(stream)
  recorder.start(PIECE)
  return {
    pause: () => recorder.state === 'recording' && recorder.pause(),
    resume: () => recorder.state === 'paused' && recorder.resume(),
    async getSoFar() {
      if (recorder.state === 'inactive') return recorded
      await new Promise((resolve) => {
        recorder.addEventListener('dataavailable', resolve, { once: true })
        recorder.requestData()
      })
      return soFar()
    },
    async finish() {
      if (recorder.state !== 'inactive') recorder.stop()
      release(stream)
      meter.end()
      return recorded
    },
    hasEnded: () => recorder.state === 'inactive',
    isMuted: () => stream.getAudioTracks().some(({ muted }) => muted),
    getLevel: () => (recorder.state === 'recording' ? meter.read() : 0),
  }
}

/** Loud speech reaches about a sixth of what a microphone can take. */
const GAIN = 6

function meterOf(stream: MediaStream) {
  const context = new AudioContext()
  const analyser = context.createAnalyser()
  const samples = new Float32Array(analyser.fftSize)
  context.createMediaStreamSource(stream).connect(analyser)
  // Some web views open it at rest.
  context.resume().catch(() => {})
  return {
    read() {
      analyser.getFloatTimeDomainData(samples)
      const power = samples.reduce((sum, sample) => sum + sample ** 2, 0) / samples.length
      return Math.min(1, Math.sqrt(power) * GAIN)
    },
    end: () => void context.close().catch(() => {}),
  }
}
