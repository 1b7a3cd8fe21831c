import { beforeEach, expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { bgVideo } from '../../platform/bgVideo.ts'
import { files } from '../../platform/files.ts'
import { newPhone, securely, signIn, startApp } from '../../testing/runningApp.ts'
import { forgetMember } from '../memberSession/forgetMember.ts'
import { BackgroundFilm } from './backgroundFilm.ts'

const film = () => service(BackgroundFilm)
const setVideo = vi.fn()
let stored: string[]

beforeEach(async () => {
  newPhone()
  setVideo.mockClear()
  Object.assign(bgVideo, { setVideo })
  Object.assign(files, {
    list: async (folder: string) => (folder === 'backgrounds' ? stored : []),
    address: async (path: string) => `file:${path}`,
  })
  vi.stubGlobal('fetch', async () => Response.json([]))
  await startApp()
  service(BackgroundFilm)
})

async function choose(code?: string) {
  await signIn({}, code ? [{ preference: 'background_video', value: code }] : [])
  await vi.waitUntil(() => film().isBackgroundVideoInitialized)
  await new Promise((resolve) => setTimeout(resolve))
}

it.each([
  ['ocean2', ['ocean2.mp4'], ['file:backgrounds/ocean2.mp4', 'light'], 'ocean2'],
  ['campfire', [], [], 'waves'],
  [undefined, ['ocean2.mp4'], [], 'waves'],
  ['gone', ['ocean2.mp4'], undefined, 'waves'],
])('shows the chosen theme %s where the phone has %j', async (code, names, shown, current) => {
  stored = names
  await choose(code)
  expect(setVideo.mock.lastCall).toEqual(shown)
  expect(film().getCurrentBackgroundVideo().code).toBe(current)
})

it('is there at the next start before anything is fetched', async () => {
  stored = ['ocean2.mp4']
  await choose('ocean2')
  await vi.waitUntil(() => securely.has('shownFilm'))
  setVideo.mockClear()
  await startApp()
  await film().whenRead
  expect(film().filmInView).toBe('ocean2.mp4')
  await film().initStorageLocation()
  expect(setVideo.mock.calls).toEqual([['file:backgrounds/ocean2.mp4', 'light']])
})

it('ends with the session, and the next member sees their own', async () => {
  stored = ['ocean2.mp4', 'campfire.mp4']
  await choose('ocean2')
  await forgetMember('all')
  expect([setVideo.mock.lastCall, film().filmInView]).toEqual([[], 'waves.mp4'])
  await choose('campfire')
  expect(film().getCurrentBackgroundVideo().code).toBe('campfire')
})
