import { beforeEach, expect, it, vi } from 'vitest'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { AssessmentFlow } from '../../clientservices/assessments/assessmentFlow.ts'
import { createModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { signIn, startApp } from '../../testing/runningApp.ts'
import { AssessmentResultsModalCtrl } from './assessmentResultsModalCtrl.ts'

beforeEach(startApp)

it('lets the session begin however the results before it are closed, but not after a sign-out', async () => {
  await signIn()
  const begin = vi.fn()
  service(AssessmentFlow).broadcastDueDASSAssessmentFinished = begin
  const open = (isTakingDueDASS: boolean) => {
    const data = { scores: [], history: [], isReviewing: false, isDASS: true, assessmentRequestId: 7 }
    return new AssessmentResultsModalCtrl(createModalInstance({ ...data, isTakingDueDASS }, () => {}))
  }
  open(false).end()
  expect(begin).not.toHaveBeenCalled()
  // As the back button does.
  open(true).end()
  expect(begin).toHaveBeenCalledExactlyOnceWith(7, undefined)
  const shown = open(true)
  service(AccountService).logout()
  shown.end()
  expect(begin).toHaveBeenCalledTimes(1)
})
