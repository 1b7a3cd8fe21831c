import { reportCaught } from '../foundation/errors.ts'
import { BlobAddresses } from './blobAddresses.ts'
import type { Files } from './files.ts'

/** The cache storage shows a file only once it is complete, in every browser. */
const open = () => globalThis.caches?.open('files')
const keyOf = (path: string) => `/files/${encodeURIComponent(path)}`
const pathOf = (key: Request) => decodeURIComponent(new URL(key.url).pathname.slice('/files/'.length))

const addresses = new BlobAddresses((path) => browserFiles.read(path))

export const browserFiles: Files = {
  async list(folder) {
    const paths = ((await (await open())?.keys()) ?? []).map(pathOf)
    return paths.filter((path) => path.startsWith(`${folder}/`)).map((path) => path.slice(folder.length + 1))
  },
  async download(url, path, onProgress) {
    try {
      const reply = await fetch(url)
      if (!reply.ok || !reply.body) throw new Error(`The server answered with ${reply.status}`)
      const total = Number(reply.headers.get('Content-Length'))
      const body = total && onProgress ? reply.body.pipeThrough(counting(total, onProgress)) : reply.body
      const headers = { 'Content-Type': reply.headers.get('Content-Type') ?? '' }
      return await store(path, new Response(body, { headers }))
    } catch (error) {
      reportCaught(error, 'A download failed')
      return false
    }
  },
  write: (path, content) =>
    store(path, new Response(content)).catch((error: unknown) => {
      reportCaught(error, 'A file cannot be written')
      return false
    }),
  read: async (path) => (await (await open())?.match(keyOf(path)))?.blob(),
  size: async (path) => (await browserFiles.read(path))?.size,
  address: (path) => addresses.get(path),
  async remove(path) {
    addresses.forget(path)
    return (await (await open())?.delete(keyOf(path))) ?? false
  },
}

async function store(path: string, content: Response) {
  const cache = await open()
  if (!cache) return false
  await cache.put(keyOf(path), content)
  addresses.forget(path)
  return true
}

function counting(total: number, onProgress: (progress: number) => void) {
  let received = 0
  return new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, controller) {
      received += chunk.length
      onProgress(Math.min(1, received / total))
      controller.enqueue(chunk)
    },
  })
}
