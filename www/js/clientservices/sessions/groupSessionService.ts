import type { StateName } from '../../app.routes.ts'
import { Service, service } from '../../foundation/reactive.ts'
import type { Appointment } from '../careTeam/careTeam.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { requireNetwork } from '../core/requireNetwork.ts'
import { PathService } from '../paths/pathService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { groupSessionSignupModal } from './modals.ts'
import type { GroupSessionModule, SessionRecording } from './recordings.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** A push offers the group sessions of a journey's day. */
    'event:showGroupSessionSignupModal': { journeyModuleId: number; journeyModuleName: string }
  }
}

/** Sessions that a coach holds for a day of a journey, and their recordings. */
export class GroupSessionService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly navigation = service(NavigationService)

  readonly signupModal = {
    /** Answers the session that the member has signed up for. Rejects when they have not. */
    open(offer: Appointment): Promise<Appointment> {
      if (!requireNetwork('GROUP_SESSION_SIGNUP_OFFLINE_ERROR')) return Promise.reject()
      return groupSessionSignupModal.open(offer)
    },
    close: () => groupSessionSignupModal.dismiss(),
  }

  getAvailableGroupSessions(pathDayId: number) {
    return this.authHttp.get<Appointment[]>('/account/groupSession', { params: { pathDayId } })
  }

  /** Error code 1025: the session is full. */
  claimGroupSession(id: number) {
    return this.authHttp.post(`/account/groupSession/${id}`)
  }

  unenrollFromGroupSession(appointmentId: number) {
    return this.authHttp.delete(`/account/groupSession/${appointmentId}`)
  }

  /** The days of journeys that have recordings. */
  getPublishedModuleIds() {
    return this.authHttp.get<number[]>('/paths/modules/published')
  }

  /** In the order of the member's journeys. */
  async getPublishedModules(): Promise<GroupSessionModule[]> {
    const { data } = await this.getPublishedModuleIds()
    const paths = service(PathService)
    await paths.whenRead
    return paths.getPathDaysByIds(data).map(({ id, name, pathId }) => {
      const pathName = paths.getPathById(pathId)?.name
      return { id, name, pathId, ...(pathName && { pathName }) }
    })
  }

  getPublishedModuleRecordings(pathDayId: number) {
    return this.authHttp.get<SessionRecording[]>(`/paths/modules/${pathDayId}/recordings`)
  }

  /** In the tab of the screen from which the member comes. */
  navigateToRecordingsList(from: StateName | undefined, module: GroupSessionModule) {
    const params = { id: module.id, module }
    if (from === 'app.home') return this.navigation.navigate('app.group-session-recordings-home', params)
    if (from === 'app.path-day') return this.navigation.navigate('app.group-session-recordings-path', params)
    return this.navigation.navigate('app.group-session-recordings', params)
  }

  navigateToRecording(
    from: StateName | undefined,
    params: { moduleName: string; recording: SessionRecording },
  ) {
    if (from === 'app.group-session-recordings-home')
      return this.navigation.navigate('app.group-session-recording-home', params)
    if (from === 'app.group-session-recordings-path')
      return this.navigation.navigate('app.group-session-recording-path', params)
    return this.navigation.navigate('app.group-session-recording', params)
  }
}
