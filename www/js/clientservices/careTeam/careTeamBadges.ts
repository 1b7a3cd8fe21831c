import { service } from '../../foundation/reactive.ts'
import { UserNotificationService } from '../account/userNotificationService.ts'
import { HomeworkService } from '../activities/homeworkService.ts'
import { AssessmentsService } from '../assessments/assessmentsService.ts'
import { MemberGroupsService } from '../community/memberGroupsService.ts'
import { PendingAgreements } from './pendingAgreements.ts'
import { CareTeamService } from './careTeamService.ts'

/** What the care team has for the member. Read on every redraw: it looks at memory only. */
export function hasCareTeamNotifications() {
  return (
    service(CareTeamService).getPendingCoachConnection() !== undefined ||
    hasCoachNews() ||
    getTherapyBadgeCount() > 0 ||
    service(UserNotificationService).hasNewDocuments()
  )
}

export const hasCoachNews = () => chatNews('COACH').length > 0

export function getTherapyBadgeCount() {
  const agreements = service(PendingAgreements).pendingAgreements
  const assessments = service(AssessmentsService).getAssessmentRequests()
  const homework = service(HomeworkService).homeworkRequests
  return (
    agreements.filter(({ openedAt }) => !openedAt).length +
    assessments.filter((request) => request.requesterId !== 0 && (!request.userAssessment || request.new))
      .length +
    chatNews('CLIENT').reduce((sum, { actions }) => sum + actions, 0) +
    // A request that does not say when it was opened is not counted.
    homework.filter(({ openedAt }) => openedAt === null).length
  )
}

/** The unseen messages of one practitioner. */
export function getTherapistChatBadgeCount(practitioner: { userId: number }) {
  const group = service(MemberGroupsService).getGroupByCreatorId(practitioner.userId)
  return groupNews().find(({ groupId }) => String(groupId) === String(group?.id))?.actions ?? 0
}

/** Coach chats are groups of type COACH, those with a therapist of type CLIENT. */
function chatNews(groupType: 'COACH' | 'CLIENT') {
  const groups = service(MemberGroupsService)
  if (!groups.userGroupContext) return []
  return groupNews().filter(({ groupId }) => groups.getGroupImmediate(groupId)?.groupType === groupType)
}

/** Beside the groups, the server's map can hold a mark that it was cleared. */
function groupNews() {
  const entries = Object.values(
    service(UserNotificationService).getUserNotification().groupNotifications ?? {},
  )
  return entries.filter((entry): entry is GroupNews => !!(entry as Partial<GroupNews> | null)?.groupId)
}

interface GroupNews {
  groupId: number
  actions: number
}
