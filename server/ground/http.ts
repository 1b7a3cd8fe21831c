import cors from '@fastify/cors'
import { fastify, type FastifyInstance, type FastifyRequest } from 'fastify'
import { APP_PORT } from '../../scripts/ports.mjs'
import { Refusal } from './refusal.ts'

declare module 'fastify' {
  interface FastifyRequest {
    /** The body as it was sent, for calls whose whole body is one text. */
    bareText: string
  }
}

/** The web app, and the origins that the phones' web views have. */
const origins = [
  `http://localhost:${APP_PORT}`,
  'http://localhost',
  'https://localhost',
  'capacitor://localhost',
]

export async function createHttp(): Promise<FastifyInstance> {
  const http = fastify({ forceCloseConnections: true })
  await http.register(cors, {
    origin: origins,
    credentials: true,
    methods: ['GET', 'HEAD', 'POST', 'PUT', 'DELETE'],
    allowedHeaders: [
      'Accept-Language',
      'App-Version',
      'Content-Type',
      'Platform',
      'Session',
      'TimezoneLocale',
      'x-amz-server-side-encryption',
    ],
    exposedHeaders: ['Session', 'Session-Invalidated'],
    maxAge: 600,
  })
  readBodies(http)
  http.setErrorHandler((error: Error & { statusCode?: number }, _request, reply) => {
    if (error instanceof Refusal) return reply.code(error.status).send(error.body)
    const status = error.statusCode ?? 500
    if (status >= 500) console.error(error)
    return reply.code(status).send({})
  })
  http.setNotFoundHandler((_request, reply) => reply.code(404).send({}))
  http.addHook('onSend', async (_request, reply, payload) => {
    if (!payload && reply.statusCode === 200) reply.code(204)
    return payload
  })
  return http
}

const LARGEST_FORM = 20_000_000

/**
 * The app posts bare texts under the JSON content type too: what is no JSON is taken as it is. Of a form, the
 * body has each field as a text or a `File`.
 */
function readBodies(http: FastifyInstance) {
  http.decorateRequest('bareText', '')
  http.removeAllContentTypeParsers()
  http.addContentTypeParser(
    ['application/json', 'text/plain'],
    { parseAs: 'string' },
    (request, body, done) => {
      request.bareText = String(body)
      try {
        done(null, body ? JSON.parse(request.bareText) : undefined)
      } catch {
        done(null, body)
      }
    },
  )
  http.addContentTypeParser(
    'multipart/form-data',
    { parseAs: 'buffer', bodyLimit: LARGEST_FORM },
    async ({ headers }: FastifyRequest, body: Buffer) => {
      const form = new Response(new Uint8Array(body), {
        headers: { 'Content-Type': headers['content-type']! },
      })
      return Object.fromEntries(
        await form.formData().catch(() => {
          throw new Refusal(400)
        }),
      )
    },
  )
}
