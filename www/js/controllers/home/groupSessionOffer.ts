import { AccountService } from '../../clientservices/account/accountService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { GroupSessionService } from '../../clientservices/sessions/groupSessionService.ts'
import { reportCaught } from '../../foundation/errors.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { t, textOr } from '../../texts.ts'

/** A push invites to the group session of a journey's day: offers it, as long as it has places. */
export async function offerGroupSession(pathDayId: number, dayName: string) {
  if (!requireNetwork('GROUP_SESSION_SIGNUP_OFFLINE_ERROR')) return
  try {
    const { data } = await service(AccountService).getAvailableGroupSessions(pathDayId)
    const session = data.find((offered) => offered.pathDayId === pathDayId)
    if (session) return void signUp(session)
    const groupSessionName = textOr(dayName, dayName)
    service(GeneralService).showToast(t('GROUP_SESSION_UNAVAILABLE_SIGNUP', { groupSessionName }))
  } catch (error) {
    if (!(error instanceof HttpFailure)) reportCaught(error, 'A group session cannot be offered')
  }
}

async function signUp(session: Parameters<GroupSessionService['signupModal']['open']>[0]) {
  try {
    await service(GroupSessionService).signupModal.open(session)
  } catch {
    // The member does not want to.
    return
  }
  broadcast('request:refreshFeedContext')
}
