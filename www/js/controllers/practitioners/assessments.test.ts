/*
 * Tries the request form against a running test server with a practitioner signed in, and the
 * graph with a made-up client. The first two tests share the member from beforeAll and depend on
 * their order: the first saves requests for that member, and the second changes one from the
 * member's list.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import type { PractitionerClient } from '../../clientservices/practitioners/client.ts'
import { ClientAssessmentsService } from '../../clientservices/practitioners/clientAssessmentsService.ts'
import { ClientsService } from '../../clientservices/practitioners/clientsService.ts'
import { service } from '../../foundation/reactive.ts'
import { AssessmentGraphCtrl } from './assessmentGraphCtrl.ts'
import { AssessmentRequestCtrl } from './assessmentRequestCtrl.ts'

const server = await startTestServer()
afterAll(() => server.close())

let memberId: number
beforeAll(async () => {
  // The member joins the care team of Ines, who signs in below, because findClient searches her
  // clients.
  memberId = (await server.newMember({ careTeam: ['Ines'] })).id
  const ines = { email: 'ines@example.com', password: 'Quiet-River-7' }
  const { session } = await server.post('/account/login', ines)
  await openApp(server, { session: session! })
})

const host = {
  openEditAssessmentRequestModal: vi.fn(),
  closeEditAssessmentRequestModal: vi.fn(async () => {}),
  loadAssessmentRequests: vi.fn(),
}
const findClient = async () =>
  (await service(ClientsService).getClients()).find(({ clientId }) => clientId === memberId)!

it('asks again only after an objection was read', async () => {
  const form = new AssessmentRequestCtrl(host)
  await form.loadAssessments()
  const client = await findClient()
  const open = () => form.newAssessmentRequest(client)

  open()
  // Two saves at once act as a double click. The second stops at the guard in send, so it cannot
  // draw an objection.
  await Promise.all([form.saveAssessmentRequest(), form.saveAssessmentRequest()])
  expect(form).toMatchObject({ showAssessmentConfirmation: true, assessmentModalError: false })
  await form.closeEditAssessmentRequestModal()

  open()
  // The rejection is queued twice, which covers a second fetch within the same save.
  const send = vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('No network'))
  send.mockRejectedValueOnce(new TypeError('No network'))
  await form.saveAssessmentRequest()
  // The error has no status, so the flag stays false and the next save is not forced.
  expect(form.assessmentModalError).toBe(false)
  send.mockRestore()
  // Goes out unforced and meets an objection, as the client has been asked already.
  await form.saveAssessmentRequest()
  expect(form).toMatchObject({ showAssessmentConfirmation: false, assessmentModalError: true })
  // The flag is set now, so the same call is forced and goes through.
  await form.saveAssessmentRequest()
  expect(form.showAssessmentConfirmation).toBe(true)
})

it('changes a request in a form that knows nobody yet', async () => {
  const client = await findClient()
  const { data: requests } = await service(ClientAssessmentsService).getAssessmentRequests(client.account.id)
  const form = new AssessmentRequestCtrl(host)
  // The form gets its client only here. An interval of 0 is sent as not repeating, and the
  // assessments need not be loaded for a change.
  form.editAssessment({ ...requests[0]!, requestDate: Date.now() + 3_600_000, intervalDays: 0 }, client)
  await form.updateAssessmentRequest()
  expect(form).toMatchObject({ showAssessmentConfirmation: true, assessmentModalError: false })
})

it('draws what clients have answered since the first time', () => {
  const DAY = 86_400_000
  const now = Date.now()
  // Answers lie whole days before one fixed time, so the differences in days come out exact.
  const answered = (assessmentId: number, days: number, score: number, maxScore = 21) => ({
    id: days,
    assessmentId,
    userAssessment: {
      status: 'COMPLETE',
      finishedAt: now - days * DAY,
      scores: [{ name: 'STRESS', score, maxScore, description: '' }],
    },
  })
  const client = (requests: unknown[]) =>
    ({
      clientId: 5,
      account: { firstName: 'Ada', lastName: '<Lane>' },
      assessmentRequests: requests,
    }) as PractitionerClient
  const host = { goToClientTab: vi.fn() }
  const graph = new AssessmentGraphCtrl(host)
  // Questionnaire 6 comes first and is therefore shown by default. The answer to questionnaire 2
  // lies between its two answers and must not become a point.
  const ada = client([answered(6, 40, 18, 63), answered(2, 30, 1), answered(6, 10, 9)])
  graph.updateClientAssessmentGraph([ada])

  expect(graph.availableClientAssessmentIds).toEqual([2, 6])
  // The 63 exceeds the usual top of 24. The points lie at 40 - 40 = 0 and 40 - 10 = 30 days, and
  // the last name shrinks to its first character, "<".
  expect(graph.clientAssessments).toMatchObject({
    yAxis: { max: 63 },
    series: [
      {
        name: 'Ada <. ',
        color: '#E77D8D',
        points: [
          { x: 0, y: 18 },
          { x: 30, y: 9 },
        ],
      },
    ],
  })
  // The answer from 40 days ago is out of range; the other one has its time as x.
  expect(graph.thirtyDayAssessments.series[0]!.points).toMatchObject([{ x: now - 10 * DAY, y: 9 }])
  expect(graph.thirtyDayAssessments.tooltip(graph.clientAssessments.series[0]!.points[0]!)).toContain('&lt;.')
  expect(ada.lastAssessment?.userAssessment?.finishedAt).toBe(now - 10 * DAY)

  // An id that is passed in wins over the first request. Its maxScore of 21 is below the usual
  // top, and the 63 of the other questionnaire no longer counts.
  graph.updateClientAssessmentGraph([ada], 2)
  expect(graph.clientAssessments.yAxis.max).toBe(24)
})
