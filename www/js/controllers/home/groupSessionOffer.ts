import { GeneralService } from '../../clientservices/core/generalService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { GroupSessionService } from '../../clientservices/sessions/groupSessionService.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { keyOrText, t } from '../../texts.ts'

/** A push invites to the group session of a journey's day: offers it, as long as it has places. */
export async function offerGroupSession(pathDayId: number, dayName: string) {
  if (!requireNetwork('GROUP_SESSION_SIGNUP_OFFLINE_ERROR')) return
  try {
    const offers = await service(GroupSessionService).getAvailableGroupSessions(pathDayId)
    const session = offers.find((offered) => offered.pathDayId === pathDayId)
    if (session) return void signUp(session)
    const groupSessionName = keyOrText(dayName)
    service(GeneralService).showToast(t('GROUP_SESSION_UNAVAILABLE_SIGNUP', { groupSessionName }))
  } catch (error) {
    reportUnlessHttp(error, 'A group session cannot be offered')
  }
}

export async function signUp(session: Parameters<GroupSessionService['signupModal']['open']>[0]) {
  try {
    await service(GroupSessionService).signupModal.open(session)
  } catch {
    // The member does not want to.
    return
  }
  broadcast('request:refreshFeedContext')
}
