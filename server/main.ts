import { fastify } from 'fastify'

const server = fastify()
server.get('/app/health', () => 'ok')
await server.listen({ port: 18080 })
