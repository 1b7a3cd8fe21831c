/*
 * Holds the ways to those screens that a link reaches by a detour. LinksService opens the right
 * tab, then looks the screen's name up in the map and runs the function it finds under the loading
 * overlay; a name without an entry goes straight to the router. What a function rejects with ends
 * in LinksService, which shows a toast for a locked journey day and logs other reasons.
 */
import type { StateName } from '../../app.routes.ts'
import { service } from '../../foundation/reactive.ts'
import type { Params } from '../../router/addresses.ts'
import { CalmingService } from '../calmingStrategies/calmingService.ts'
import { CareTeamService } from '../careTeam/careTeamService.ts'
import { CircleSupportService } from '../circleSupport/circleSupportService.ts'
import { CollectionsService } from '../collections/collectionsService.ts'
import { PathNavigation } from '../paths/pathNavigation.ts'
import { RelaxService } from '../relax/relaxService.ts'
import { SleepRoutineService } from '../sleepRoutine/sleepRoutineService.ts'
import { RouterService } from './routerService.ts'
import { ShellService } from './shellService.ts'
import { TabsService } from './tabsService.ts'

/** Screens that a link does not open as they are: the way there depends on what the member has. */
export const stateCallbackDataMap: Partial<Record<StateName, (params: Params) => Promise<unknown>>> = {
  'app.feed': () => service(ShellService).goToPersonalFeed(),
  'app.circle-support': () => service(CircleSupportService).goToCircleSupport(),
  'app.calming-strategies': () => service(CalmingService).goToCalmingStrategies(),
  'app.sleep-routines': () => service(SleepRoutineService).goToSleepRoutines(),
  'app.path-day': (params) => service(PathNavigation).goToPathDayExternal(params),
  'app.collection': (params) => service(CollectionsService).goToCollection(params),
  'app.communities': goToCommunities,
  'app.therapy-therapist-posts': goToTherapistChat,
  'app.relax-activityConfig': (params) => service(RelaxService).goToMeditation(params),
}

/**
 * With the tab hidden it resolves without moving, so the link ends quietly on the screen that is
 * already shown.
 */
async function goToCommunities() {
  if (!service(TabsService).hideCommunitiesTab()) await service(RouterService).go('app.communities')
}

/**
 * A missing `groupId` becomes NaN and, like 0, ends the way here, on the tab that was opened
 * before. Otherwise the group's private chat gives the practitioner's id, and the connection
 * context the record for it. Without a match `therapist` is undefined, and the screen opens all
 * the same.
 */
async function goToTherapistChat(params: Params) {
  const groupId = Number(params.groupId)
  if (!groupId) return
  const { GroupsService } = await import('../community/groupsService.ts')
  const chats = await service(GroupsService).findUserPrivateGroups()
  const id = chats.find((chat) => chat.groupId === groupId)?.practitionerId
  const { practitioners = [] } = service(CareTeamService).getConnectionContext()
  const therapist = practitioners.find((practitioner) => practitioner.id === id)
  await service(RouterService).go('app.therapy-therapist-posts', { ...params, therapist })
}
