import { files } from '../platform/files.ts'
import { microphone } from '../platform/microphone.ts'

/** The phone's own files, by path. */
export const stored = new Map<string, Blob>()

/** The member is called on the phone meanwhile. */
export const call = { isOn: false }

/** A phone that can record and keep files. What it records is only the beginning of a sound. */
export function giveMicrophone() {
  stored.clear()
  call.isOn = false
  Object.assign(files, {
    list: async (folder: string) =>
      [...stored.keys()]
        .filter((path) => path.startsWith(`${folder}/`))
        .map((path) => path.slice(folder.length + 1)),
    read: async (path: string) => stored.get(path),
    write: async (path: string, content: Blob) => !!stored.set(path, content),
    remove: async (path: string) => stored.delete(path),
  })
  Object.assign(microphone, {
    requestAccess: async () => 'granted',
    async record() {
      let hasEnded = false
      return {
        pause() {},
        resume: async () => !call.isOn,
        getSoFar: async () => new Blob(['\0\0\0\x20ftypisom']),
        hasEnded: () => hasEnded,
        isMuted: () => call.isOn,
        getLevel: () => 0,
        finish: async () => {
          hasEnded = true
          return new Blob(['\0\0\0\x20ftypisom'])
        },
      }
    },
  })
}
