/*
 * Runs the app's own audio service against a real test server, with a fake microphone and a
 * network that can be switched off. The tests speak a thought, lose replies, restart the app or
 * change the member, and then ask the server what has arrived. Server and helpers are shared,
 * while member and audio are replaced before each test; a test that restarts the app must also
 * fetch audio again.
 */
import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Environment } from '../../www/js/clientservices/core/environmentService.ts'
import { TokenService } from '../../www/js/clientservices/core/tokenService.ts'
import { forgetMember } from '../../www/js/clientservices/memberSession/forgetMember.ts'
import { retrieveUserContext } from '../../www/js/clientservices/memberSession/retrieveUserContext.ts'
import { AudioService } from '../../www/js/clientservices/thoughts/audioService.ts'
import type { ThoughtRecord } from '../../www/js/clientservices/thoughts/thought.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { files } from '../../www/js/platform/files.ts'
import { giveMicrophone, stored } from '../../www/js/testing/fakeMicrophone.ts'
import { securely, startApp, switchNetwork } from '../../www/js/testing/runningApp.ts'
import type { MadeMember } from '../testing/newMember.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)
// Some tests move the clock two days ahead, which must not reach the next one.
afterEach(() => void vi.useRealTimers())

const DAY = 24 * 60 * 60 * 1000
/**
 * Carries the ftyp mark found at the start of MP4 files. The last test sends content without it
 * and gets 415.
 */
const SOUND = '\0\0\0\x20ftypisom and then the voice'
let member: MadeMember
let audio: AudioService

// Before the first test audio is still unset, hence the cast; later the service of the previous
// test is logged out before a new app opens.
beforeEach(async () => {
  ;(audio as AudioService | undefined)?.logout()
  giveMicrophone()
  member = await server.newMember()
  await openApp(server, member)
  audio = service(AudioService)
})

/** A thought with its marks and its answer. Each file has its own words. */
async function speak(words = '') {
  const { id } = audio.createThought('THOUGHTS_ACTIVITY_REFRAME')
  for (const [type, name] of Object.entries({ thought: 'thoughts1.m4a', analysis: 'rethink2.m4a' })) {
    const { path } = audio.setActiveSource(type, name)
    // Words and type become part of the sound, so a mix-up between files shows in the text that
    // comes back.
    await files.write(path, new Blob([SOUND, words, type]))
    audio.addRecording(path, name, type, 7.25, id)
  }
  const marks = [{ tagTime: 2.9, tags: ['judging', 'mind_reading'], positive: false }]
  audio.addDeprecatedTags(audio.getThought(id)!, marks)
  return audio.postThought(id, 'AUDIO_DISTORTIONS')
}

/**
 * Asks the server and not the app, whose own copy would prove nothing about what was sent.
 */
const kept = async (): Promise<ThoughtRecord[]> =>
  (await server.contextOf(member.session)).thoughtContext.thoughts
const isSent = () => vi.waitUntil(() => securely.get('offlineThoughts') === undefined, 5000)
/**
 * Puts the address of the test server before the path, in place of all that stands before /app.
 */
const here = (address = '') => address.replace(/^.*\/app/, `${server.address}/app`)

async function soundOf({ recordings }: ThoughtRecord, type: string) {
  const reply = await fetch(here(recordings[type]!.url))
  return { status: reply.status, type: reply.headers.get('Content-Type'), text: await reply.text() }
}

it.each(['createThoughtWithType', 'upload', 'tag'])(
  'saves what was said once and whole, though the reply to %s gets lost',
  async (call) => {
    await server.nextReply(`/audio/${call}`, member, { lost: 'reply' })
    // Nor does it say what it has.
    await server.nextReply('/audio/thoughts', member, { lost: 'request' })
    expect(await speak()).toBe('kept')
    await switchNetwork(false)
    await switchNetwork(true)
    await isSent()
    const thoughts = await kept()
    const tag = { tagString: 'judging,mind_reading', tagTypeString: 'negative', tagTime: 2.9 }
    // Arrays have to match in length too, so a second copy of the thought or of its tag would fail
    // here.
    expect(thoughts).toMatchObject([
      {
        thoughtType: 'AUDIO_DISTORTIONS',
        recordings: {
          thought: { title: 'thoughts1.m4a', duration: 7.25, tags: [tag] },
          analysis: { title: 'rethink2.m4a', tags: [] },
        },
      },
    ])
    expect(await soundOf(thoughts[0]!, 'analysis')).toEqual({
      ...{ status: 200, type: 'audio/mp4', text: `${SOUND}analysis` },
    })
  },
)

it('sends what was said offline after a restart, though new files have the old names', async () => {
  await switchNetwork(false)
  await speak('first')
  // A restart makes a new Environment, so the address of the test server is carried over by hand.
  const { serverURL } = service(Environment)
  // Lets the clock move on, so that nothing made after the restart shares a millisecond with the
  // first thought.
  await new Promise((resolve) => setTimeout(resolve, 5))
  await startApp()
  Object.assign(service(Environment), { serverURL })
  audio = service(AudioService)
  await speak('second')
  await switchNetwork(true)
  await retrieveUserContext()
  await isSent()
  const texts = (await kept()).map((thought) => soundOf(thought, 'thought').then(({ text }) => text))
  // The server lists the newest first. Both sounds are called thoughts1.m4a, and only their words
  // tell them apart.
  expect(await Promise.all(texts)).toEqual([`${SOUND}secondthought`, `${SOUND}firstthought`])

  // What the server has, and what was given up, is gone some days later.
  vi.useFakeTimers({ now: Date.now() + 2 * DAY, toFake: ['Date'] })
  await startApp()
  Object.assign(service(Environment), { serverURL })
  audio = service(AudioService)
  await retrieveUserContext()
  await vi.waitUntil(() => stored.size === 0)
})

it.each(['the same member', 'another'])(
  'keeps it when the server ends the session, until %s signs in',
  async (next) => {
    await switchNetwork(false)
    await speak('mine')
    await forgetMember('all but unsent')
    // One file for the thought and one for its analysis.
    expect(stored.size).toBe(2)

    const { serverURL } = service(Environment)
    // Only Date is faked: waitUntil and the network still need timers that run.
    vi.useFakeTimers({ now: Date.now() + 2 * DAY, toFake: ['Date'] })
    await startApp()
    Object.assign(service(Environment), { serverURL })
    await switchNetwork(true)
    const { session } = next === 'another' ? await server.newMember() : member
    service(TokenService).update(session)
    await retrieveUserContext()
    if (next === 'another') await vi.waitUntil(() => stored.size === 0)
    else await isSent()
    // kept reads with the session of the first member in both cases: their thought arrives if they
    // sign in again, and is not sent in their name if another does.
    expect(await kept()).toHaveLength(next === 'another' ? 0 : 1)
  },
)

it('takes and gives sounds only from and to their owner', async () => {
  await speak()
  const { id, recordings } = (await kept())[0]!
  const stranger = await server.newMember()
  const send = (session: string, fields: Record<string, string>, sound = SOUND) => {
    const form = new FormData()
    // The fields come last and replace the defaults, so each call below spoils just one thing.
    const all = { title: 'journal1.m4a', type: 'journal', duration: '3', thoughtId: String(id), ...fields }
    for (const [name, value] of Object.entries(all)) form.append(name, value)
    form.append('file', new File([sound], 'journal1.m4a'))
    const request = { method: 'POST', body: form, headers: { Session: session } }
    return fetch(`${server.address}/app/audio/upload`, request).then(({ status }) => status)
  }
  // For a stranger the thought does not exist: checkOwner answers 404 for a foreign id as for an
  // unknown one.
  expect(await send(stranger.session, {})).toBe(404)
  expect(await send('', {})).toBe(401)
  expect(await send(member.session, { title: '../x.m4a' })).toBe(400)
  expect(await send(member.session, { duration: 'long' })).toBe(400)
  expect(await send(member.session, {}, '<script>')).toBe(415)

  const address = here(recordings.thought!.url)
  // One address without its query, and one with the query of another recording: a signature holds
  // for its own path only.
  const others = [
    address.replace(/\?.*/, ''),
    address.replace(`/${recordings.thought!.id}/`, `/${recordings.analysis!.id}/`),
  ]
  for (const other of others) expect((await fetch(other)).status).toBe(403)
  await audio.archiveThought(id)
  // The address is still signed, but its recording is gone from the server, and the app has
  // dropped its files as well.
  expect([(await fetch(address)).status, stored.size]).toEqual([404, 0])
})
