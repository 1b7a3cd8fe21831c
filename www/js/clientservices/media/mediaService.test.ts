import { beforeEach, expect, it, vi } from 'vitest'
import { forgetListeners, on } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { bgVideo } from '../../platform/bgVideo.ts'
import { files } from '../../platform/files.ts'
import { AccountService } from '../account/accountService.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { MediaService } from './mediaService.ts'

const media = () => service(MediaService)
let stored: string[]
let transfer: (path: string, onProgress: (progress: number) => void) => Promise<boolean>
const setVideo = vi.fn()

beforeEach(() => {
  forgetServices()
  forgetListeners()
  setVideo.mockClear()
  stored = []
  transfer = async (path, onProgress) => {
    onProgress(0.456)
    stored.push(path)
    return true
  }
  Object.assign(bgVideo, { setVideo })
  Object.assign(files, {
    list: async (folder: string) =>
      stored.filter((path) => path.startsWith(folder)).map((path) => path.split('/')[1]!),
    address: async (path: string) => `file:${path}`,
    remove: async (path: string) => stored.includes(path),
    download: (_: string, path: string, onProgress: (progress: number) => void) => transfer(path, onProgress),
  })
  service(AuthHttp).get = vi.fn(async () => ({ data: { url: 'https://files.example/a' } })) as never
})

it('downloads a file once, however often it is asked for, and tells how far it is', async () => {
  const told: object[] = []
  on('event:downloadProgress', (progress) => told.push(progress))
  const both = [media().downloadMeditationFile('rain.mp3'), media().downloadMeditationFile('rain.mp3')]
  expect(media().isDownloading('rain.mp3')).toBe(true)
  await Promise.all(both)
  await media().downloadMeditationFile('rain.mp3')
  expect(stored).toEqual(['meditations/rain.mp3'])
  expect(told).toEqual([
    { filename: 'rain.mp3', progress: 0.456, complete: false },
    { filename: 'rain.mp3', progress: 1, complete: true },
  ])
  expect([media().isDownloaded('rain.mp3'), media().isDownloading('rain.mp3')]).toEqual([true, false])

  await media().removeMeditationFile('rain.mp3')
  expect(media().isDownloaded('rain.mp3')).toBe(false)
})

it('says when a file did not arrive, and can try again at once', async () => {
  const works = transfer
  transfer = async () => false
  await expect(media().downloadMeditationFile('rain.mp3')).rejects.toThrow()
  expect([media().isDownloaded('rain.mp3'), media().isDownloading('rain.mp3')]).toEqual([false, false])
  transfer = works
  await media().downloadMeditationFile('rain.mp3')
  expect(media().isDownloaded('rain.mp3')).toBe(true)
  for (const name of ['../rain.mp3', 'a/b.mp3', '.hidden', '', '%2e%2e'])
    await expect(media().downloadMeditationFile(name)).rejects.toThrow('name')
})

it.each([
  ['ocean2', ['ocean2.mp4'], ['file:backgrounds/ocean2.mp4', 'light'], 'ocean2'],
  ['campfire', [], [], 'waves'],
  [undefined, ['ocean2.mp4'], [], 'waves'],
  ['gone', ['ocean2.mp4'], undefined, 'waves'],
])('shows the chosen theme %s where the phone has %j', async (code, names, shown, current) => {
  stored = names.map((name) => `backgrounds/${name}`)
  service(AccountService).getUserPreference = () => code
  media().checkExistingFiles()
  await vi.waitFor(() => expect(media().isDownloaded(names[0] ?? 'waves.mp4')).toBe(true))
  await new Promise((resolve) => setTimeout(resolve))
  expect(setVideo.mock.calls).toEqual(shown ? [shown] : [])
  expect(media().getCurrentBackgroundVideo().code).toBe(current)
})
