import { reportCaught } from '../foundation/errors.ts'
import { setAudioSession } from './audioSession.ts'
import { requestDeviceAccess, type DeviceAccess } from './deviceAccess.ts'

export interface Recording {
  /** Frees the microphone until it goes on. */
  pause(): void
  /** Goes on where it was paused. Answers false where the microphone can't be had again: what was recorded stays. */
  resume(): Promise<boolean>
  /** What was recorded before a pause, to within a second. It can be played by itself. */
  getSoFar(): Promise<Blob>
  /** Ends it for good, and frees the microphone. Answers all that was recorded. */
  finish(): Promise<Blob>
  hasEnded(): boolean
  /** Only silence is recorded: during a call or an alarm, or because the phone has taken the microphone away. */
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
      return await record(stream)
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
/** In milliseconds, until what is heard can be recorded. */
const LONGEST_WAIT = 1000

/**
 * A recorder ends with the microphone that it listens to. So it listens to a stream of the app's own, which never
 * ends, and to which the microphone is connected anew after each pause.
 */
async function record(first: MediaStream): Promise<Recording> {
  const sound = new AudioContext()
  const analyser = sound.createAnalyser()
  const heard = new MediaStreamAudioDestinationNode(sound, { channelCount: 1 })
  analyser.connect(heard)
  const recorder = new MediaRecorder(heard.stream, {
    mimeType: TYPES.find((type) => MediaRecorder.isTypeSupported(type)),
    audioBitsPerSecond: 64_000,
  })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const soFar = () => new Blob(pieces, { type: recorder.mimeType.split(';')[0] })
  const recorded = new Promise<Blob>((resolve) => {
    recorder.onstop = () => resolve(soFar())
  })
  let stream = first
  let source: AudioNode | undefined

  async function connect() {
    source = sound.createMediaStreamSource(stream)
    source.connect(analyser)
    // Some web views open it at rest, and during a call it may not begin at all.
    await Promise.race([sound.resume(), new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT))])
  }

  function free() {
    release(stream)
    source?.disconnect()
  }

  await connect()
  recorder.start(PIECE)
  return {
    pause() {
      if (recorder.state !== 'recording') return
      recorder.pause()
      free()
      sound.suspend().catch(() => {})
    },
    async resume() {
      if (recorder.state !== 'paused') return recorder.state === 'recording'
      try {
        stream = await listen()
        await connect()
        // Refused when it was finished meanwhile.
        recorder.resume()
        return true
      } catch (error) {
        free()
        reportCaught(error, 'The microphone does not go on')
        return false
      }
    },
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
      free()
      const all = await recorded
      // Nothing that was said waits for it, or is lost when it is closed twice.
      sound.close().catch(() => {})
      return all
    },
    hasEnded: () => recorder.state === 'inactive',
    isMuted: () =>
      sound.state !== 'running' ||
      stream.getAudioTracks().some(({ muted, readyState }) => muted || readyState === 'ended'),
    getLevel: () => (recorder.state === 'recording' ? levelOf(analyser) : 0),
  }
}

/** Loud speech reaches about a sixth of what a microphone can take. */
const GAIN = 6

function levelOf(analyser: AnalyserNode) {
  const samples = new Float32Array(analyser.fftSize)
  analyser.getFloatTimeDomainData(samples)
  const power = samples.reduce((sum, sample) => sum + sample ** 2, 0) / samples.length
  return Math.min(1, Math.sqrt(power) * GAIN)
}
