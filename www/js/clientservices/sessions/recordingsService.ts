/*
 * Fetches which days of journeys have recordings and what was recorded on one of them, and opens
 * the screens for both. The server gives only the ids of the days; their names and journeys are
 * looked up in PathService. The two navigation methods fit together: the list opens under a state
 * name of its own for each origin, and that name, given back as `from`, keeps a single recording
 * in the same place.
 */
import type { StateName } from '../../app.routes.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { PathService } from '../paths/pathService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import type { GroupSessionModule, SessionRecording } from './recordings.ts'

/** The recorded group sessions of a journey's days. */
export class RecordingsService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly navigation = service(NavigationService)

  /** The days of journeys that have recordings. */
  getPublishedModuleIds() {
    return this.authHttp.getList<number>('/paths/modules/published')
  }

  /** In the order of the member's journeys. */
  async getPublishedModules(): Promise<GroupSessionModule[]> {
    const ids = await this.getPublishedModuleIds()
    const paths = service(PathService)
    // The lookups below are synchronous, so the wait has to come before them.
    await paths.whenRead
    return paths.getPathDaysByIds(ids).map(({ id, name, pathId }) => {
      const pathName = paths.getPathById(pathId)?.name
      // Without a name the spread adds nothing: the key `pathName` is then absent, not undefined.
      return { id, name, pathId, ...(pathName && { pathName }) }
    })
  }

  getPublishedModuleRecordings(pathDayId: number) {
    return this.authHttp.getList<SessionRecording>(`/paths/modules/${pathDayId}/recordings`)
  }

  /** In the tab of the screen from which the member comes. */
  navigateToRecordingsList(from: StateName | undefined, module: GroupSessionModule) {
    const params = { id: module.id, module }
    if (from === 'app.home') return this.navigation.navigate('app.group-session-recordings-home', params)
    if (from === 'app.path-day') return this.navigation.navigate('app.group-session-recordings-path', params)
    // Every other origin, undefined included, gets the state without a suffix.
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
