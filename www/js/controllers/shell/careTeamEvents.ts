import { HomeworkService } from '../../clientservices/activities/homeworkService.ts'
import type { ActiveHomework } from '../../clientservices/paths/path.ts'
import { retrieveUserContext } from '../../clientservices/memberSession/retrieveUserContext.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { reportCaught } from '../../foundation/errors.ts'
import { broadcast, on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { attribution } from '../../platform/attribution.ts'

/** What a step with the care team sets in motion beyond its own screen. */
export function followCareTeam() {
  on('request:completePathDayHomework', (homework) => void completeHomework(homework))
  on('event:connectedToCoach', () => void welcomeCoach())
}

/** The journey's day that is done was homework. */
async function completeHomework({ homeworkId }: ActiveHomework) {
  const request = service(HomeworkService).getHomeworkRequestsById(Number(homeworkId))
  const displayKey = request?.activity?.displayKey
  if (!displayKey) return
  try {
    await service(HomeworkService).completeJourneyModuleHomework(request.id, displayKey)
    broadcast('event:userContextRefreshRequest')
  } catch (error) {
    reportCaught(error, 'The homework is not marked as done')
  }
}

/** The windows that follow open over the care team, so the way there does not wait for what the server knows. */
async function welcomeCoach() {
  attribution.client?.sendEvent('marketing_goal_3')
  service(OverlayService).closeModal('coachInfoModal')
  void service(RouterService).go('app.careteam')
  if (await retrieveUserContext()) broadcast('event:careTeamChange')
}
