import { files } from '../../platform/files.ts'

/** What members speak, one file a recording. */
export const RECORDINGS = 'recordings'

/** Removes them, but for those that are still needed. */
export async function removeRecordings(isNeeded: (path: string) => boolean = () => false) {
  const paths = (await files.list(RECORDINGS)).map((name) => `${RECORDINGS}/${name}`)
  await Promise.all(paths.filter((path) => !isNeeded(path)).map((path) => files.remove(path)))
}
