import { beforeEach, expect, it, vi } from 'vitest'
import { PagedList, type PagedListOptions, type PagePlace } from './pagedList.ts'

interface Post {
  id: number
  text?: string
  ups?: number
  version?: number
}

/** Newest first, as the server has them. */
let posts: Post[]
/** Replies that a test holds back. */
let held: (() => void)[] | undefined
let asked: PagePlace<Post>[]

const upTo = (newest: number, oldest = 1): Post[] =>
  Array.from({ length: newest - oldest + 1 }, (_, index) => ({ id: newest - index }))
const ids = (entries: readonly Post[]) => entries.map(({ id }) => id)
const idsFrom = (newest: number, oldest: number) => ids(upTo(newest, oldest))

async function reply(place: PagePlace<Post>) {
  asked.push(place)
  const page = posts.slice(place.number * 3, place.number * 3 + 3).map((post) => ({ ...post }))
  if (held) await new Promise<void>((resolve) => held!.push(resolve))
  return page
}

const listOf = (options: Partial<PagedListOptions<Post>> = {}) =>
  new PagedList<Post>({ pageSize: 3, load: reply, ...options })

async function loaded(options?: Partial<PagedListOptions<Post>>) {
  const list = listOf(options)
  await list.loadMore()
  return list
}

beforeEach(() => {
  posts = upTo(20)
  held = undefined
  asked = []
})

it('loads page by page until one is empty, and says so at once for a short list', async () => {
  posts = upTo(7)
  const list = await loaded()
  expect([ids(list.entries), list.isAtEnd]).toEqual([[7, 6, 5], false])
  await list.loadMore()
  await list.loadMore()
  await list.loadMore()
  expect([ids(list.entries), list.isAtEnd]).toEqual([idsFrom(7, 1), true])
  expect(asked.at(-1)).toEqual({ number: 3, after: { id: 1 } })

  posts = upTo(2)
  expect(await loaded()).toMatchObject({ isAtEnd: true, isLoading: false, entries: [{ id: 2 }, { id: 1 }] })
})

it('asks for a failed page again', async () => {
  const load = vi.fn(reply).mockImplementationOnce(reply).mockRejectedValueOnce(new Error('no reply'))
  const list = await loaded({ load })
  await expect(list.loadMore()).rejects.toThrow('no reply')
  expect(list).toMatchObject({ hasFailed: true, isLoading: false })
  await list.loadMore()
  expect([ids(list.entries), list.hasFailed]).toEqual([idsFrom(20, 15), false])
})

it('goes on at once when a page adds nothing to see', async () => {
  const list = await loaded({ isShown: ({ id }) => id > 17 || id < 13 })
  await list.loadMore()
  expect(ids(list.entries)).toEqual([20, 19, 18, 12])
})

it('skips nothing after removals, where the server counts its pages', async () => {
  const list = await loaded()
  await list.loadMore()
  list.remove(({ id }) => id === 19)
  posts = posts.filter(({ id }) => id !== 19)
  await list.loadMore()
  await list.loadMore()
  expect(ids(list.entries)).toEqual([20, ...idsFrom(18, 11)])
})

it('loads on when a removal leaves too little to scroll', async () => {
  const list = await loaded()
  const isMuted = ({ id }: Post) => id > 17
  posts = posts.filter((post) => !isMuted(post))
  list.remove(isMuted)
  await vi.waitUntil(() => !list.isLoading)
  expect(ids(list.entries)).toEqual([17, 16, 15])
})

it('keeps what shows when a reload is not wanted any more by the time it comes', async () => {
  const list = await loaded()
  await list.loadMore()
  await list.reload(() => false)
  expect([ids(list.entries), list.isLoading]).toEqual([idsFrom(20, 15), false])
  await list.loadMore()
  expect(ids(list.entries)).toEqual(idsFrom(20, 12))
})

it('drops what was asked for before a reload or another order, its failure too', async () => {
  const list = await loaded()
  held = []
  const [late, reload] = [list.loadMore(), list.reload()]
  posts = upTo(30)
  const other = (list.clear(), list.reload())
  held.reverse().forEach((answer) => answer())
  await Promise.all([late, reload, other])
  expect([ids(list.entries), list.isLoading]).toEqual([[30, 29, 28], false])

  held = undefined
  let fail = () => {}
  const load = () => new Promise<Post[]>((_, reject) => (fail = () => reject(new Error('late'))))
  const failing = listOf({ load })
  const waiting = failing.loadMore()
  failing.clear()
  fail()
  await waiting
  expect(failing.hasFailed).toBe(false)
})

it('lets a late page neither take a like away, nor bring back what was removed, nor lose what came meanwhile', async () => {
  const list = await loaded()
  held = []
  const reload = list.reload()
  list.change(20, { ups: 1 })
  list.remove(({ id }) => id === 19)
  list.take([{ id: 21 }])
  held.forEach((answer) => answer())
  await reload
  expect(list.entries).toEqual([{ id: 21 }, { id: 20, ups: 1 }, { id: 18 }])
})

it('takes frames that repeat or come in a wrong order', async () => {
  const list = await loaded({
    versionOf: ({ version = 0 }) => version,
    order: (one, other) => other.id - one.id,
  })
  list.remove(({ id }) => id === 22)
  const added = [
    { id: 23, text: 'edited', version: 2 },
    { id: 21 },
    { id: 23, text: 'first', version: 1 },
    { id: 22 },
    { id: 21 },
  ].flatMap((frame) => list.take([frame]))
  expect(ids(added)).toEqual([23, 21])
  expect(ids(list.entries)).toEqual([23, 21, 20, 19, 18])
  expect(list.find(23)!.text).toBe('edited')
})

it('takes back what the server refuses', async () => {
  const list = await loaded()
  const [unlike, restore] = [list.change(19, { ups: 1 }), list.remove(({ id }) => id !== 18)]
  expect(ids(list.entries)).toEqual([18])
  restore()
  unlike()
  expect(list.entries).toEqual([{ id: 20 }, { id: 19, ups: undefined }, { id: 18 }])
})

it.each<[string, number, number[]]>([
  ['within a page', 22, idsFrom(22, 15)],
  ['over several pages', 27, idsFrom(27, 15)],
  ['too much: the list begins anew', 60, idsFrom(60, 46)],
])('leaves no gap after an absence: %s', async (_, newest, expected) => {
  const list = await loaded()
  await list.loadMore()
  posts = upTo(newest)
  // A frame that comes before the gap is closed must not count as known.
  list.take([{ id: newest }])
  expect(ids(await list.catchUp())).toEqual(idsFrom(newest - 1, Math.max(21, expected.at(-1)!)))
  expect(ids(list.entries)).toEqual(expected)
  await list.loadMore()
  expect(list.entries.length).toBeGreaterThan(expected.length)
  expect(ids(list.entries)).toEqual(idsFrom(newest, list.entries.at(-1)!.id))
})

it('lets go of the last entry once it is gone on the server, but of nothing for one that was removed here', async () => {
  const list = await loaded()
  posts = posts.filter(({ id }) => id !== 18)
  list.takeNewest(await reply({ number: 0 }))
  expect(ids(list.entries)).toEqual([20, 19, 17])
  await list.loadMore()
  list.remove(({ id }) => id === 17)
  list.takeNewest(await reply({ number: 0 }))
  expect(ids(list.entries)).toEqual([20, 19, 16, 15, 14])
})

it('asks a server that can tell for what is newer than the last fetched entry', async () => {
  const loadNewer = vi.fn(async (newest: Post) => posts.filter(({ id }) => id > newest.id).slice(0, 3))
  const list = await loaded({ loadNewer })
  posts = upTo(22)
  list.take([{ id: 22 }])
  await list.catchUp()
  posts = upTo(26)
  await list.catchUp()
  expect(loadNewer.mock.calls.map(([{ id }]) => id)).toEqual([20, 22])
  expect(ids(list.entries)).toEqual(idsFrom(26, 18))
})
