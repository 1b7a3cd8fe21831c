import { beforeEach, expect, it, vi } from 'vitest'
import { DASS, PHQ9, questionnaire } from '../../../../server/assessments/questionnaires.ts'
import { AssessmentsService } from '../../clientservices/assessments/assessmentsService.ts'
import { getAllQuestions } from '../../clientservices/assessments/questions.ts'
import { AuthHttp } from '../../clientservices/core/authHttp.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { AssessmentBaseCtrl } from './assessmentBaseCtrl.ts'
import { AssessmentsIntroCtrl } from './assessmentsIntroCtrl.ts'

const REQUEST = 5
let assessments: AssessmentsService

beforeEach(async () => {
  newPhone()
  await startApp()
  await signIn()
  assessments = service(AssessmentsService)
})

/** All but one question are answered with the first option. */
function begin(assessmentId: number, openIndex: number) {
  const assessment = questionnaire(assessmentId, 'en', 'None')!
  const assessmentAnswers = getAllQuestions(assessment).map(({ id, options }, index) => ({
    questionId: id,
    choiceId: index === openIndex ? null : options[0]!.id,
    answerText: null,
  }))
  assessments.assessments = [assessment]
  const request = { id: REQUEST, assessmentId, requesterId: 0, createdAt: 1 }
  assessments.setAssessmentContext({ requests: [{ ...request, userAssessment: { assessmentAnswers } }] })
  return assessment
}

it('goes on to the next part when a gap is filled, but opens no answered questionnaire by a link', async () => {
  begin(DASS, 13)
  assessments.markAssessmentRequestAsComplete(REQUEST)
  const leave = vi.spyOn(assessments, 'leave').mockResolvedValue()
  const place = { assessmentId: DASS, assessmentRequestId: REQUEST, partIndex: 2, questionIndex: 14 }
  const enter = () => new AssessmentsIntroCtrl(service(RouterService).current!).beforeEnter()

  await assessments.goToIntro({ ...place, isWeekly: false })
  enter()
  expect(leave).not.toHaveBeenCalled()
  await service(RouterService).go('app.home')
  await service(RouterService).go('app.assessment-intro', place)
  enter()
  expect(leave).toHaveBeenCalled()
})

it('says where help is also when the answer about self-harm cannot be saved', async () => {
  const { options } = getAllQuestions(begin(PHQ9, 8))[8]!
  await assessments.startAssessment(REQUEST, false, false, 'app.home')
  const alert = vi.spyOn(service(OverlayService).popup, 'alert').mockResolvedValue()
  service(AuthHttp).post = vi.fn().mockRejectedValue(new Error('No reply'))
  const screen = new AssessmentBaseCtrl(service(RouterService).current!)
  screen.beforeEnter()
  const helped = () => alert.mock.calls.some(([{ staysOnTop }]) => staysOnTop)

  for (const [index, isHelped] of [false, true].entries()) {
    alert.mockClear()
    screen.choose({ id: options[index]!.id, label: '' })
    await vi.waitFor(() => expect(alert).toHaveBeenCalled(), 2000)
    await vi.waitUntil(() => !screen.isSaving)
    expect(helped()).toBe(isHelped)
  }
})
