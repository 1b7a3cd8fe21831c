import { vi } from 'vitest'

/** The app as it talks to a server that knows nothing of the ids made on phones: neither side gets any. */
export function dropLocalIds() {
  const send = globalThis.fetch
  vi.stubGlobal('fetch', async (address: string, request: RequestInit = {}) => {
    const { body } = request
    const reply = await send(address, { ...request, body: typeof body === 'string' ? without(body) : body })
    const text = await reply.text()
    const hasBody = ![204, 304].includes(reply.status)
    return new Response(hasBody ? without(text) : null, { status: reply.status, headers: reply.headers })
  })
}

const without = (text: string) =>
  text.replace(/"(localId|generatedId)":("[^"]*"|null),?/g, '').replaceAll(',}', '}')
