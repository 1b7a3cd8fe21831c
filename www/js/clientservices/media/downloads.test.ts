import { beforeEach, expect, it, vi } from 'vitest'
import { forgetListeners, on } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { files } from '../../platform/files.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Downloads } from './downloads.ts'

const downloads = () => service(Downloads)
let stored: string[]
let transfer: (path: string, onProgress: (progress: number) => void) => Promise<boolean>

beforeEach(() => {
  forgetServices()
  forgetListeners()
  stored = []
  transfer = async (path, onProgress) => {
    onProgress(0.456)
    stored.push(path)
    return true
  }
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
  const both = [
    downloads().downloadMeditationFile('rain.mp3'),
    downloads().downloadMeditationFile('rain.mp3'),
  ]
  expect(downloads().isDownloading('rain.mp3')).toBe(true)
  await Promise.all(both)
  await downloads().downloadMeditationFile('rain.mp3')
  expect(stored).toEqual(['meditations/rain.mp3'])
  expect(told).toEqual([
    { filename: 'rain.mp3', progress: 0.456, complete: false },
    { filename: 'rain.mp3', progress: 1, complete: true },
  ])
  expect([downloads().isDownloaded('rain.mp3'), downloads().isDownloading('rain.mp3')]).toEqual([true, false])

  await downloads().removeMeditationFile('rain.mp3')
  expect(downloads().isDownloaded('rain.mp3')).toBe(false)
})

it('says when a file did not arrive, and can try again at once', async () => {
  const works = transfer
  transfer = async () => false
  await expect(downloads().downloadMeditationFile('rain.mp3')).rejects.toThrow()
  expect([downloads().isDownloaded('rain.mp3'), downloads().isDownloading('rain.mp3')]).toEqual([
    false,
    false,
  ])
  transfer = works
  await downloads().downloadMeditationFile('rain.mp3')
  expect(downloads().isDownloaded('rain.mp3')).toBe(true)
  for (const name of ['../rain.mp3', 'a/b.mp3', '.hidden', '', '%2e%2e'])
    await expect(downloads().downloadMeditationFile(name)).rejects.toThrow('name')
})
