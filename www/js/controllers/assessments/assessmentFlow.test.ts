import { beforeEach, expect, it, vi } from 'vitest'
import { DASS, PHQ9, questionnaire } from '../../../../server/assessments/questionnaires.ts'
import { AssessmentFlow } from '../../clientservices/assessments/assessmentFlow.ts'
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
  const leave = vi.spyOn(service(AssessmentFlow), 'leave').mockResolvedValue()
  const place = { assessmentId: DASS, assessmentRequestId: REQUEST, partIndex: 2, questionIndex: 14 }
  const enter = () => new AssessmentsIntroCtrl(service(RouterService).current!).beforeEnter()

  await service(AssessmentFlow).goToIntro({ ...place, isWeekly: false })
  enter()
  expect(leave).not.toHaveBeenCalled()
  await service(RouterService).go('app.home')
  await service(RouterService).go('app.assessment-intro', place)
  enter()
  expect(leave).toHaveBeenCalled()
})

async function openQuestion(assessmentId: number, index: number) {
  const { options } = getAllQuestions(begin(assessmentId, index))[index]!
  await service(AssessmentFlow).startAssessment(REQUEST, false, false, 'app.home')
  const alert = vi.spyOn(service(OverlayService).popup, 'alert').mockResolvedValue()
  const screen = new AssessmentBaseCtrl(service(RouterService).current!)
  screen.beforeEnter()
  const choose = (option: number) => screen.choose({ id: options[option]!.id, label: '' })
  return { screen, alert, choose }
}

it('says where help is also when the answer about self-harm cannot be saved', async () => {
  const { screen, alert, choose } = await openQuestion(PHQ9, 8)
  service(AuthHttp).post = vi.fn().mockRejectedValue(new Error('No reply'))
  for (const [option, isHelped] of [false, true].entries()) {
    alert.mockClear()
    choose(option)
    await vi.waitFor(() => expect(alert).toHaveBeenCalled(), 2000)
    await vi.waitUntil(() => !screen.isSaving)
    expect(alert.mock.calls.some(([{ staysOnTop }]) => staysOnTop)).toBe(isHelped)
  }
})

it('leads out, with a word, when the questionnaire has gone meanwhile', async () => {
  const { alert, choose } = await openQuestion(PHQ9, 3)
  const leave = vi.spyOn(service(AssessmentFlow), 'leave').mockResolvedValue()
  assessments.setAssessmentContext({ requests: [] })
  choose(1)
  await vi.waitFor(() => expect(leave).toHaveBeenCalled(), 2000)
  expect(alert).toHaveBeenCalledOnce()
})

it('tells of an answer that was not saved also when the member has left meanwhile', async () => {
  const { screen, alert, choose } = await openQuestion(PHQ9, 3)
  const leave = vi.spyOn(service(AssessmentFlow), 'leave')
  let fail: (error: Error) => void = () => {}
  service(AuthHttp).post = vi.fn(() => new Promise((_, reject) => (fail = reject))) as never
  choose(1)
  await vi.waitUntil(() => screen.isSaving, 2000)
  screen.end()
  fail(new Error('No reply'))
  await vi.waitFor(() => expect(alert).toHaveBeenCalledOnce())
  expect(leave).not.toHaveBeenCalled()
})

it('takes the answer of a member who has gone back while the one before was being saved', async () => {
  const { screen, choose } = await openQuestion(PHQ9, 3)
  let reply = () => {}
  service(AuthHttp).post = vi.fn(
    () => new Promise((resolve) => (reply = () => resolve({ data: [] }))),
  ) as never
  choose(1)
  await vi.waitUntil(() => screen.isSaving, 2000)
  screen.goBack()
  screen.choose(screen.options[2])
  reply()
  await vi.waitFor(() => expect(service(AuthHttp).post).toHaveBeenCalledTimes(2))
  reply()
  await vi.waitFor(() => expect(screen.place.questionIndex).toBe(3))
})
