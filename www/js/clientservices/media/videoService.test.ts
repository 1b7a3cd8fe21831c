import { expect, it, vi } from 'vitest'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { TokenService } from '../core/tokenService.ts'
import { LanguagesService } from '../core/languagesService.ts'
import { videoModal } from '../relax/modals.ts'
import { VideoService } from './videoService.ts'

it.each([401, 200])('leaves the session alone, whatever the host of a video answers: %i', async (status) => {
  newPhone()
  await startApp()
  await signIn()
  const before = service(TokenService).getToken()
  const ended = vi.fn()
  on('event:loginRequired', ended)
  const headers = { Session: 'session=of-the-host;expires=1', 'Session-Invalidated': 'true' }
  vi.stubGlobal('fetch', async () => Response.json({ sources: [] }, { status, headers }))
  await expect(service(VideoService).playVideoById('7')).rejects.toThrow()
  expect(service(TokenService).getToken()).toBe(before)
  expect(ended).not.toHaveBeenCalled()
})

it.each([
  ['pt_br', 'pt-BR'],
  ['pt', 'pt'],
  ['en_gb', 'en-US'],
  ['fr', undefined],
])('switches on the captions that are nearest to the member’s language: %s', async (locale, expected) => {
  newPhone()
  const source = { src: 'https://host.example/film.mp4', container: 'MP4', height: 720 }
  const named = ['pt', 'pt-BR', 'en-US', 'es'].map((srclang) => ({ srclang, src: srclang, kind: 'captions' }))
  const text_tracks = [{ srclang: 'fr', src: 'thumbnails', kind: 'metadata' }, ...named]
  vi.stubGlobal('fetch', async () => Response.json({ sources: [source], text_tracks }))
  const opened = vi.spyOn(videoModal, 'open').mockResolvedValue({ status: 'completed', percentage: 100 })
  service(LanguagesService).locale = locale
  await service(VideoService).playVideoById('7')
  const { url, captions } = opened.mock.lastCall![0]
  expect([url, captions.map(({ srclang }) => srclang)]).toEqual([source.src, ['pt', 'pt-BR', 'en-US', 'es']])
  expect(captions.find(({ isOwn }) => isOwn)?.srclang).toBe(expected)
})

const file = { container: 'MP4', height: 720 }
const stream = { type: 'application/x-mpegURL' }

it.each([
  [
    'encrypted',
    [
      { ...file, src: 'http:film' },
      { ...file, src: 'https:film' },
    ],
    'https:film',
  ],
  [
    'as sharp as a phone shows',
    [360, 2160, 1080].map((height) => ({ ...file, height, src: `https:${height}` })),
    'https:1080',
  ],
  [
    'as a stream',
    [
      { ...stream, src: 'https:locked', key_systems: {} },
      { ...stream, src: 'https:open' },
    ],
    'https:open',
  ],
])('plays a hosted film %s', async (_, sources, expected) => {
  newPhone()
  vi.stubGlobal('fetch', async () => Response.json({ sources }))
  const opened = vi.spyOn(videoModal, 'open').mockResolvedValue({ status: 'completed', percentage: 100 })
  await service(VideoService).playVideoById('7')
  expect(opened.mock.lastCall![0].url).toBe(expected)
})
