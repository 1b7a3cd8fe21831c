import type { FastifyInstance } from 'fastify'
import { Refusal } from '../ground/refusal.ts'

/** Answers under `/v1`, on a port of its own. There are no collections yet. */
export function contentCollections(content: FastifyInstance) {
  const emptyPage = { content: [], totalPages: 0 }
  const nothing = () => {
    throw new Refusal(404)
  }
  content.get('/collectioncategories', () => emptyPage)
  content.get('/collections/search', () => [])
  content.get('/collections/featured', nothing)
  content.get('/collections/:id', nothing)
  content.get('/collections/:id/content', nothing)
  content.get('/collections/:id/related', nothing)
}
