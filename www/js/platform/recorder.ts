import { files } from './files.ts'
import { microphone, type Recording } from './microphone.ts'

/** Records into one file, in several takes if need be. It outlives the screen that has opened it. */
export interface Recorder {
  /** Begins, or goes on after a pause. Answers whether the microphone records. */
  record(): Promise<boolean>
  pause(): void
  /** Closes the file for good: from now on it can be played. Answers whether it is stored. */
  stop(): Promise<boolean>
  /** Frees the microphone. What is not stored by then is lost. */
  release(): void
}

export function openRecorder(path: string): Recorder {
  let recording: Promise<Recording | undefined> | undefined
  return {
    async record() {
      const isFirstTake = !recording
      recording ??= microphone.record()
      const current = await recording
      if (!current) recording = undefined
      else if (!isFirstTake) current.resume()
      return !!current
    },
    pause: () => void recording?.then((current) => current?.pause()),
    async stop() {
      const recorded = await (await recording)?.finish()
      recording = undefined
      return !!recorded && files.write(path, recorded)
    },
    release() {
      void recording?.then((current) => current?.finish())
      recording = undefined
    },
  }
}
