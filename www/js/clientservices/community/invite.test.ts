import { expect, it, vi } from 'vitest'
import english from '../../../i18n/en.json'
import { service } from '../../foundation/reactive.ts'
import { messageApps } from '../../platform/messageApps.ts'
import { setTexts } from '../../texts.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { showInvite } from './invite.ts'

it.each([
  [0, 'There’s no mail app on this phone.'],
  [1, 'There’s no app for text messages on this phone.'],
])('tells the member where the phone has no app for an invitation: %i', async (index, text) => {
  setTexts(english)
  const none = () => Promise.resolve(false)
  Object.assign(messageApps, { writeMail: none, writeText: none })
  const overlays = service(OverlayService)
  const told = vi.spyOn(overlays, 'showAlert').mockResolvedValue()
  const sheet = vi.spyOn(overlays.actionSheet, 'show').mockReturnValue(() => {})
  showInvite({ code: 'BIRDS' })
  sheet.mock.lastCall![0].buttonClicked!(index)
  await vi.waitFor(() => expect(told).toHaveBeenCalled())
  expect(told.mock.lastCall![0]).toBe(`${text} You can share the group’s code another way: BIRDS`)
})
