import { expect, it, vi } from 'vitest'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { TokenService } from '../core/tokenService.ts'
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
