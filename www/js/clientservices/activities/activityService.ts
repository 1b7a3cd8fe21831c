import type { StateName } from '../../app.routes.ts'
import { service } from '../../foundation/reactive.ts'
import type { Params } from '../../router/addresses.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { MemberService } from '../core/memberService.ts'
import type { Meditation } from '../relax/relaxService.ts'
import { RouterService } from '../shell/routerService.ts'
import type { HomeworkRequest } from './homeworkService.ts'

export interface ActivityContext {
  /** What was done today, by activity name. */
  dailyActivities?: Record<string, ActivityRecord[]>
}

export interface ActivityRecord {
  activityId?: number
  recordedAt: string
}

export class ActivityService extends MemberService {
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  private readonly router = service(RouterService)
  activityContext: Record<string, ActivityRecord[]> = this.stored('activityContext', () => ({}))
  /** What waits to be sent. */
  offlineActivities: unknown[] = this.stored('offlineActivities', () => [])
  meditationActivities: Meditation[] = this.held('meditationActivities', () => [])
  /** Where the member returns to when the activity ends. */
  exitState: StateName | null = this.held('exitState', () => null)
  exitParams: Params | null = this.held('exitParams', () => null)
  mainBackState: string | null = this.held('mainBackState', () => null)

  setActivityContext(context?: ActivityContext) {
    this.activityContext = context?.dailyActivities ?? {}
    this.store('activityContext')
  }

  /** The exercises of the server's catalogue count as activities too. */
  setMeditationActivities(meditations: Meditation[]) {
    this.meditationActivities = meditations
  }

  /** Tells the server that a journey's day is done, unless it knows. */
  async completeJourneyModuleHomework(homeworkId: number, name: string) {
    const url = `${this.environment.serverURL}/account`
    const { data } = await this.authHttp.get<HomeworkRequest>(`${url}/homework/${homeworkId}`)
    if (!data.finishedAt) await this.authHttp.put(`${url}/complete-module/${homeworkId}`, { name })
  }

  setExitState(state: StateName, params: Params) {
    this.exitState = state
    this.exitParams = params
  }

  clearExitState() {
    this.exitState = null
    this.exitParams = null
  }

  hasExitState() {
    return this.exitState !== null
  }

  /** To the screen that the activity was started for, or Home. */
  async goToExitState() {
    const { exitState, exitParams } = this
    this.clearExitState()
    await this.router.go('app.home')
    if (exitState) await this.router.go(exitState, exitParams ?? {})
  }

  /** The address that the member came from when a tool's main screen opened. */
  setMainBackState(address: string) {
    this.mainBackState = address
  }

  getMainBackState() {
    return this.mainBackState
  }
}
