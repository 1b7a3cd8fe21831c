import { beforeEach, expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { toasts } from '../../platform/toasts.ts'
import { newPhone, securely, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import type { FeedPreference } from './feed.ts'
import { FeedService } from './feedService.ts'

let posted: unknown[]
let status = 200

beforeEach(async () => {
  posted = []
  status = 200
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
    if (method === 'POST') posted.push([address.split('/').at(-1), JSON.parse(body as string)])
    return new Response('', { status })
  })
  newPhone()
  await start()
})

async function start() {
  await startApp()
  await switchNetwork(true)
  await signIn()
}

const feed = () => service(FeedService)
const likes = (value: FeedPreference) => feed().setUserFeedSettings([{ name: 'quote', value }])

it.each<
  [
    FeedPreference | 'unknown',
    'upVote' | 'downVote',
    number,
    sent: unknown,
    liked: boolean,
    disliked: boolean,
  ]
>([
  ['SOMETIMES', 'upVote', 200, 'OFTEN', true, false],
  ['SOMETIMES', 'upVote', 500, 'OFTEN', true, false],
  ['ALWAYS', 'upVote', 200, undefined, false, false],
  ['unknown', 'upVote', 200, undefined, true, false],
  ['OFTEN', 'downVote', 500, 'SOMETIMES', false, true],
  ['RARELY', 'downVote', 200, 'NEVER', false, true],
])('with %s, %s answered with %i sends %s', async (value, vote, answer, sent, liked, disliked) => {
  const told = vi.spyOn(toasts, 'show')
  if (value !== 'unknown') likes(value)
  status = answer
  await feed()[vote]('quote')
  await feed()[vote]('quote')
  expect(posted[0]).toEqual(sent && ['quote', { value: sent, dismissed: false }])
  expect([feed().wasUpVoted('quote'), feed().wasDownVoted('quote')]).toEqual([liked, disliked])
  expect(told).toHaveBeenCalledTimes(2)
  const { dailyUpVotes, dailyDownVotes } = feed().feedVotes
  expect([...dailyUpVotes, ...dailyDownVotes].length).toBeLessThan(2)
})

it('shows cards that were voted down to never as soon as the member wants to see them again', async () => {
  likes('RARELY')
  await feed().downVote('quote')
  await feed().setDiscoverPreferences('quote', 'OFTEN')
  expect(feed().wasDownVoted('quote')).toBe(false)
})

it('forgets the votes of yesterday', async () => {
  await feed().upVote('quote')
  await vi.waitUntil(() => securely.has('feedVotes'))
  await start()
  expect(feed().wasUpVoted('quote')).toBe(true)
  vi.setSystemTime(Date.now() + 86_400_000)
  // The app may run on over midnight, or be started again.
  expect(feed().wasUpVoted('quote')).toBe(false)
  await feed().downVote('relax')
  expect([feed().feedVotes.dailyUpVotes, feed().wasDownVoted('relax')]).toEqual([[], true])
  vi.setSystemTime(Date.now() + 86_400_000)
  await start()
  expect(feed().wasDownVoted('relax')).toBe(false)
  await vi.waitUntil(() => !securely.has('feedVotes'))
  vi.useRealTimers()
})

it('removes cards for good, also when that has to wait for the network', async () => {
  feed().setFeedContext({ feedItems: [{ type: 'feature' }, { type: 'therapy' }] })
  await switchNetwork(false)
  await feed().setDiscoverPreferences('therapy', 'NEVER', true)
  expect(feed().getItemOfType('therapy')?.dismissed).toBeUndefined()
  await switchNetwork(true)
  await vi.waitUntil(() => feed().getItemOfType('therapy')?.dismissed)
  expect(posted).toEqual([['therapy', { value: 'NEVER', dismissed: true }]])
})
