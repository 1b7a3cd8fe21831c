/*
 * Serves the library to the app as read-only JSON. Lists, search and related answers go through
 * cover(), so sections leave the server only by the content route, which numbers them anew on each
 * request. Categories and sections are cut into pages by pageOf(). The handlers build their
 * answers in the source language, and one hook translates them just before they are serialized.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type {
  CollectionCategory,
  CollectionSection,
  ContentCollection,
  Page,
} from '../../www/js/clientservices/collections/collections.ts'
import { groupWithCode } from '../community/groups.ts'
import { pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import { languageNamed, translated } from '../translations/translate.ts'
import type { Collection } from './library/items.ts'
import { library } from './library/library.ts'

/** However many an app asks for. */
const MOST_IN_A_PAGE = 2

/** Answers under `/v1`, on a port of its own, in the language that the app asks for. */
export function contentCollections(content: FastifyInstance) {
  content.addHook('preSerialization', async ({ headers }, _reply, payload) =>
    translated(payload, languageNamed(headers['accept-language'])),
  )
  content.get('/collectioncategories', (request) => {
    const names = [...new Set(library.map(({ category }) => category))]
    const categories = names.map((name): CollectionCategory => {
      return { name, collections: library.filter(({ category }) => category === name).map(cover) }
    })
    return pageOf(categories, request)
  })
  content.get('/collections/search', ({ query }) => {
    // Fastify gives undefined, one string or an array, depending on how often ids occurs, and
    // flat() makes a plain list of all three. Without ids the answer is empty. Matches come in
    // library order, not in the order asked for.
    const ids = [(query as Record<string, string | string[]>).ids ?? []].flat()
    return library.filter(({ id }) => ids.includes(String(id))).map(cover)
  })
  content.get('/collections/featured', () => cover(library.at(-1)!))
  content.get('/collections/:id', (request) => cover(asked(request)))
  content.get('/collections/:id/content', (request) => {
    const { id, sections } = asked(request)
    const language = languageNamed(request.headers['accept-language'])
    const numbered = sections.map((items, index): CollectionSection => {
      // For collection 3, the second section gets 3 * 100 + 1 + 1 = 302 and its first item 30201.
      // Ids stay distinct up to 100 sections in a collection and 100 items in a section. Inserting
      // one shifts the ids after it.
      const section = id * 100 + index + 1
      const numberedItems = items.map((item, place) => ({
        ...item,
        // The browser that opens a page knows nothing of the member.
        ...(item.url && { url: `${item.url}?language=${language}` }),
        ...(item.groupCode && { groupId: groupWithCode(item.groupCode)?.id, groupCode: undefined }),
        id: section * 100 + place + 1,
      }))
      return { id: section, items: numberedItems }
    })
    return pageOf(numbered, request)
  })
  content.get('/collections/:id/related', (request) => {
    const { id, category } = asked(request)
    return library.filter((other) => other.category === category && other.id !== id).map(cover)
  })
}

function asked(request: FastifyRequest) {
  const found = library.find(({ id }) => id === pathNumber(request, 'id'))
  if (!found) throw new Refusal(404)
  return found
}

/** What lists show of a collection. */
function cover({ category, sections, ...shown }: Collection): ContentCollection {
  return shown
}

function pageOf<Entry>(all: Entry[], { query }: FastifyRequest): Page<Entry> {
  const { page = 0, size = MOST_IN_A_PAGE } = query as Record<string, number>
  const most = Math.min(Number(size), MOST_IN_A_PAGE)
  // Query values arrive as strings despite the cast. The condition is negated so that NaN, which
  // fails every comparison, is refused as well.
  if (!(most > 0 && Number(page) >= 0)) throw new Refusal(400)
  // Pages count from 0: with four categories, page=1 and size=50 give most = 2 and start = 2, so
  // the last two of two pages. A page past the end has empty content.
  const start = Number(page) * most
  return { content: all.slice(start, start + most), totalPages: Math.ceil(all.length / most) }
}
