import { beforeEach, expect, it, vi } from 'vitest'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import type { PathDayActivity } from '../../clientservices/paths/path.ts'
import { CompleteModalService } from '../../clientservices/shell/completeModalService.ts'
import { createModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { AnxietySmartGoalDefineActivityModalCtrl } from './defineSmartGoalCtrl.ts'

beforeEach(async () => {
  newPhone()
  await startApp()
  await switchNetwork(true)
  await signIn()
})

it('counts as done also when the member has left the cards before the reply', async () => {
  let reply = () => {}
  vi.stubGlobal('fetch', () => new Promise((resolve) => (reply = () => resolve(Response.json({})))))
  vi.spyOn(service(CompleteModalService), 'open').mockResolvedValue()
  const record = vi.spyOn(service(ActivityService), 'recordActivity').mockReturnValue()

  const activity = { infoCards: [{ id: 1, layout: 'TEXT_INPUT' }] } as PathDayActivity
  const modal = new AnxietySmartGoalDefineActivityModalCtrl(
    createModalInstance<{ activity: PathDayActivity }, void>({ activity }, () => modal.end()),
  )
  const saving = modal.cards.goToNextStep('Walks after dark')
  modal.cards.goBack()
  expect(modal.hasEnded).toBe(true)
  reply()
  await saving
  expect(record).toHaveBeenCalledExactlyOnceWith('COMPLETED_ANXIETY_YOUR_ANXIETY_GOALS')
})
