/*
 * Keeps files on the phone, under paths relative to one directory. A download goes to a separate
 * folder first and moves to its path only once complete, so one that breaks off does not pass for
 * a whole file. Reading goes through an address that the page can fetch, while writing hands the
 * content over as base64.
 */
import { Capacitor } from '@capacitor/core'
import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { reportCaught } from '../foundation/errors.ts'
import type { Files } from './files.ts'

/** Out of backups on iOS; on Android, that is the app's private folder. */
const directory = Directory.LibraryNoCloud
const UNFINISHED = 'unfinished'

/** What an earlier run was still downloading when it ended. */
let cleared: Promise<unknown> | undefined
/**
 * The promise is kept, so the folder is deleted once a run, before the first download: later ones
 * share it and do not delete what another is still loading.
 */
const clearUnfinished = () =>
  (cleared ??= Filesystem.rmdir({ path: UNFINISHED, directory, recursive: true }).catch(() => {}))

export const phoneFiles: Files = {
  async list(folder) {
    const found = await Filesystem.readdir({ path: folder, directory }).catch(() => undefined)
    return (found?.files ?? []).filter(({ type }) => type === 'file').map(({ name }) => name)
  },
  async download(url, path, onProgress) {
    const unfinished = `${UNFINISHED}/${path}`
    const progress = await FileTransfer.addListener('progress', (notice) => {
      // Notices of other downloads arrive here too, so the URL picks out this one's. Without a
      // known length there is no fraction to tell.
      if (notice.url === url && notice.lengthComputable) onProgress?.(notice.bytes / notice.contentLength)
    })
    try {
      await clearUnfinished()
      await makeFolder(unfinished)
      const { uri } = await Filesystem.getUri({ path: unfinished, directory })
      await FileTransfer.downloadFile({ url, path: uri, progress: true })
      await makeFolder(path)
      // For books/one.mp3, the file comes from unfinished/books/one.mp3. The target's folder has
      // to exist by then.
      await Filesystem.rename({ from: unfinished, to: path, directory })
      return true
    } catch (error) {
      reportCaught(error, 'A download failed')
      return false
    } finally {
      void progress.remove()
    }
  },
  async write(path, content) {
    try {
      await Filesystem.writeFile({ path, directory, data: await toBase64(content), recursive: true })
      return true
    } catch (error) {
      reportCaught(error, 'A file cannot be written')
      return false
    }
  },
  async read(path) {
    const address = await phoneFiles.address(path)
    return address === undefined ? undefined : (await fetch(address)).blob()
  },
  size: async (path) => (await find(path))?.size,
  async address(path) {
    const found = await find(path)
    return found && Capacitor.convertFileSrc(found.uri)
  },
  remove: (path) =>
    Filesystem.deleteFile({ path, directory }).then(
      () => true,
      () => false,
    ),
}

const find = (path: string) => Filesystem.stat({ path, directory }).catch(() => undefined)

async function makeFolder(path: string) {
  const folder = path.slice(0, path.lastIndexOf('/'))
  // Rejected when the folder is there already.
  await Filesystem.mkdir({ path: folder, directory, recursive: true }).catch(() => {})
}

function toBase64(content: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    // Of data:audio/mp4;base64,AAEC only AAEC stays: without an encoding, writeFile expects bare
    // base64.
    reader.onload = () => resolve((reader.result as string).replace(/^.*?,/, ''))
    reader.onerror = () => reject(reader.error!)
    reader.readAsDataURL(content)
  })
}
