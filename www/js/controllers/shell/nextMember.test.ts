import { afterAll, expect, it, vi } from 'vitest'
import type { MadeMember } from '../../../../server/testing/newMember.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { createPost } from '../../clientservices/community/createPost.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { TokenService } from '../../clientservices/core/tokenService.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { forgetMember } from '../../clientservices/memberSession/forgetMember.ts'
import { retrieveUserContext } from '../../clientservices/memberSession/retrieveUserContext.ts'
import { service } from '../../foundation/reactive.ts'
import { MoodRating } from '../habits/moodRating.ts'

const server = await startTestServer()
afterAll(server.close)

const chatGroup = 'Early birds'
const words = 'Nobody else may say #this'

function writeInChat({ chatIds: [id] }: MadeMember) {
  return createPost({ group: { id: id! }, text: words, localId: 'of the first' }).catch(() => {})
}

function tellMood() {
  const mood = service(HabitsService).getAccountHabitById(1)!
  const rating = new MoodRating({ closeMood: vi.fn() }, mood)
  return Object.assign(rating, { valueIndex: 4, habitNotes: words }).submitData()
}

it.for([
  ['a message', '/groups/post', writeInChat],
  ['a mood with a new feeling', '/habits/createSubValues', tellMood],
] as const)('never goes on with %s under the next member', async ([, path, write]) => {
  const [first, second] = [await server.newMember({ chatGroup }), await server.newMember({ chatGroup })]
  await openApp(server, first)
  await server.nextReply(path, first, { delay: 300 })
  const writing = write(first)
  await vi.waitFor(async () => expect(await sentBy(first)).toContain(path))
  await forgetMember('all')
  service(TokenService).update(second.session)
  await retrieveUserContext()

  await writing
  await new Promise((resolve) => setTimeout(resolve, 100))
  await service(Drafts).store()
  expect(await sentBy(second)).not.toContain('this')
  expect(service(Drafts).get('mood')).toBeUndefined()
})

async function sentBy({ email }: { email: string }) {
  return JSON.stringify(await (await fetch(`${server.address}/test/requests/${email}`)).json())
}
