import type { FileTransferPlugin } from '@capacitor/file-transfer'
import type { FileInfo, FilesystemPlugin } from '@capacitor/filesystem'
import type { BrowserContext } from '@playwright/test'
import type { Phone } from '../phone.ts'

const ROOT = 'file:///files/'

export const filePlugins = (phone: Phone) => {
  const { files } = phone
  const at = (path: string) => {
    const content = files.get(path)
    if (!content) throw new Error(`'${path}' does not exist.`)
    return content
  }
  const info = (path: string): FileInfo => ({
    name: path.slice(path.lastIndexOf('/') + 1),
    type: 'file',
    size: at(path).length,
    mtime: 0,
    uri: ROOT + path,
  })
  const inFolder = (folder: string) => [...files.keys()].filter((path) => path.startsWith(`${folder}/`))

  const Filesystem = {
    getUri: async ({ path }) => ({ uri: ROOT + path }),
    stat: async ({ path }) => info(path),
    readdir: async ({ path }) => ({ files: inFolder(path).map(info) }),
    mkdir: async () => {},
    rmdir: async ({ path }) => inFolder(path).forEach((file) => files.delete(file)),
    deleteFile: async ({ path }) => void (at(path) && files.delete(path)),
    async writeFile({ path, data }) {
      files.set(path, Buffer.from(data as string, 'base64'))
      return { uri: ROOT + path }
    },
    async rename({ from, to }) {
      files.set(to, at(from))
      files.delete(from)
    },
  } satisfies Partial<FilesystemPlugin>

  const FileTransfer = {
    async downloadFile({ url, path }) {
      if (!phone.online) throw new Error('Unable to connect to server.')
      const reply = await fetch(url)
      if (!reply.ok) throw new Error(`HTTP error: ${reply.status}`)
      const content = Buffer.from(await reply.arrayBuffer())
      for (const bytes of [content.length >> 1, content.length]) {
        const progress = {
          type: 'download',
          url,
          bytes,
          contentLength: content.length,
          lengthComputable: true,
        }
        await phone.emit('FileTransfer', 'progress', progress)
      }
      files.set(path.slice(ROOT.length), content)
      return { path }
    },
  } satisfies Partial<FileTransferPlugin>

  return { Filesystem, FileTransfer }
}

/** The page reads files under addresses of its own. */
export async function serveFiles(context: BrowserContext, { files }: Phone) {
  await context.route('**/_capacitor_file_/files/**', (route) => {
    const path = decodeURIComponent(route.request().url().split('/_capacitor_file_/files/')[1]!)
    const body = files.get(path)
    if (!body) return route.fulfill({ status: 404 })
    // Players ask for parts, and can only jump where they get them.
    const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(route.request().headers().range ?? '') ?? []
    if (!from) return route.fulfill({ body })
    const [start, end] = [Number(from), Math.min(Number(to || Infinity), body.length - 1)]
    const headers = { 'Accept-Ranges': 'bytes', 'Content-Range': `bytes ${start}-${end}/${body.length}` }
    return route.fulfill({ status: 206, headers, body: body.subarray(start, end + 1) })
  })
}
