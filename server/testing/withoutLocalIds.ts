import { vi } from 'vitest'

/**
 * The app as it talks to a server that knows nothing of the ids made on phones: neither side gets any. It may also know
 * times to the second only.
 */
export function dropLocalIds({ andMilliseconds = false } = {}) {
  const send = globalThis.fetch
  const without = (text: string) => {
    const rest = text.replace(/"(localId|generatedId)":("[^"]*"|null),?/g, '').replaceAll(',}', '}')
    return andMilliseconds ? rest.replace(/\.\d{3}Z"/g, '.000Z"') : rest
  }
  vi.stubGlobal('fetch', async (address: string, request: RequestInit = {}) => {
    const { body } = request
    const reply = await send(address, { ...request, body: typeof body === 'string' ? without(body) : body })
    const text = await reply.text()
    const hasBody = ![204, 304].includes(reply.status)
    return new Response(hasBody ? without(text) : null, { status: reply.status, headers: reply.headers })
  })
}
