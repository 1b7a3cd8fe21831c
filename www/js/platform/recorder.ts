import { microphone, type Recording } from './microphone.ts'
import { secretFiles } from './secretFiles.ts'

/** Records into one file, in several takes if need be. It outlives the screen that has opened it. */
export interface Recorder {
  /** Begins, or goes on after a pause. Answers whether the microphone records; what it has recorded stays. */
  record(): Promise<boolean>
  /** Frees the microphone. Answers whether what was recorded so far is stored, where it outlives the end of the app. */
  pause(): Promise<boolean>
  /**
   * Closes the file for good: from now on it can be played. Answers whether it is stored; where the phone had
   * no room for it, another call tries again.
   */
  stop(): Promise<boolean>
  /** Frees the microphone. What is not stored by then is lost. */
  release(): void
  /** Nothing can be added any more: it was stopped. */
  isClosed(): boolean
  /** Nobody is heard for now: the phone needs the microphone for a call or an alarm, or has taken it away. */
  isMuted(): boolean
  /** How loud it is right now, from 0 to 1. */
  getLevel(): number
}

/** `isWhole`: the file is there already, from an earlier run of the app. */
export function openRecorder(path: string, isWhole = false): Recorder {
  let recording: Promise<Recording | undefined> | undefined
  let current: Recording | undefined
  let storing = isWhole ? Promise.resolve(true) : undefined
  let written = Promise.resolve(true)
  /** One after the other: the last has the most. */
  const write = (content: Blob) => (written = written.then(() => secretFiles.write(path, content)))
  const store = async () => {
    const recorded = await (await recording)?.finish()
    return !!recorded && write(recorded)
  }
  return {
    async record() {
      if (storing || current?.hasEnded()) return false
      if (current) return current.resume()
      recording ??= microphone.record()
      current = await recording
      if (!current) recording = undefined
      return !!current
    },
    async pause() {
      const take = await recording
      take?.pause()
      const soFar = await take?.getSoFar()
      return storing ?? (!!soFar && write(soFar))
    },
    stop() {
      storing ??= store().then((isStored) => {
        if (!isStored) storing = undefined
        return isStored
      })
      return storing
    },
    release: () => void recording?.then((take) => take?.finish()),
    isClosed: () => !!storing || !!current?.hasEnded(),
    isMuted: () => !!current?.isMuted(),
    getLevel: () => current?.getLevel() ?? 0,
  }
}
