import { beforeEach, expect, it } from 'vitest'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { UserNotificationService } from '../account/userNotificationService.ts'
import { HomeworkService } from '../activities/homeworkService.ts'
import { AssessmentsService } from '../assessments/assessmentsService.ts'
import { MemberGroupsService } from '../community/memberGroupsService.ts'
import { PendingAgreements } from './pendingAgreements.ts'
import {
  getTherapistChatBadgeCount,
  getTherapyBadgeCount,
  hasCareTeamNotifications,
} from './careTeamBadges.ts'
import { CareTeamService } from './careTeamService.ts'

beforeEach(() => {
  forgetServices()
  service(MemberGroupsService).userGroupContext = {
    userGroups: [
      { id: 1, groupType: 'COACH', name: 'Coach', creatorId: 10 },
      { id: 2, groupType: 'CLIENT', name: 'Therapist', creatorId: 20 },
    ],
    pendingInvites: [],
  }
})

const assessment = { assessmentId: 6, createdAt: 0 }
const invite = (coach: boolean) =>
  Object.assign(service(CareTeamService).connectionContext, { invitedPractitioners: [{ coach }] })
const notify = (groupNotifications: Record<string, unknown>) =>
  service(UserNotificationService).setUserNotification({ groupNotifications })

it.each<[string, () => void, count: number, hasBadge: boolean]>([
  ['nothing', () => {}, 0, false],
  ['an invitation from a coach', () => invite(true), 0, true],
  ['an invitation from a therapist', () => invite(false), 0, false],
  ['messages of a coach', () => notify({ 1: { groupId: 1, actions: 2 } }), 0, true],
  ['messages of a therapist', () => notify({ 2: { groupId: '2', actions: 2 } }), 2, true],
  ['messages of a group that left', () => notify({ 9: { groupId: 9, actions: 2 } }), 0, false],
  ['a mark that all was cleared', () => notify({ cleared: true }), 0, false],
  [
    'new documents',
    () => service(UserNotificationService).setUserNotification({ newDocuments: true }),
    0,
    true,
  ],
  [
    'agreements',
    () =>
      (service(PendingAgreements).pendingAgreements = [
        { id: 1, organizationName: 'Stillwater', openedAt: null },
        { id: 2, organizationName: 'Harbour', openedAt: 5 },
      ]),
    1,
    true,
  ],
  [
    'assessments: asked by a clinician, and not begun or marked new',
    () => {
      service(AssessmentsService).assessmentContext.requests = [
        { ...assessment, id: 1, requesterId: 0 },
        { ...assessment, id: 2, requesterId: 7 },
        { ...assessment, id: 3, requesterId: 7, userAssessment: {} },
        { ...assessment, id: 4, requesterId: 7, userAssessment: {}, new: true },
      ]
    },
    2,
    true,
  ],
  [
    'homework: never opened, not of unknown opening',
    () => (service(HomeworkService).homeworkRequests = [{ id: 1, openedAt: null }, { id: 2 }]),
    1,
    true,
  ],
])('counts %s', (_, prepare, count, hasBadge) => {
  prepare()
  expect([getTherapyBadgeCount(), hasCareTeamNotifications()]).toEqual([count, hasBadge])
})

it('counts the unseen messages of one practitioner', () => {
  expect(getTherapistChatBadgeCount({ userId: 20 })).toBe(0)
  notify({ 1: { groupId: 1, actions: 3 }, 2: { groupId: 2, actions: 4 } })
  expect([20, 10, 30].map((userId) => getTherapistChatBadgeCount({ userId }))).toEqual([4, 3, 0])
})
