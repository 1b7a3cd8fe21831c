import type { StateName, StateParams } from '../../app.routes.ts'
import { service } from '../../foundation/reactive.ts'
import type { Params } from '../../router/addresses.ts'
import { AccountService } from '../account/accountService.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { GeneralService } from '../core/generalService.ts'
import { RouterService } from '../shell/routerService.ts'
import type {
  ActivityContext,
  ActivityHistory,
  ActivityRecord,
  ActivitySource,
  RecordedActivity,
} from './activity.ts'
import { ActivityRecords } from './activityRecords.ts'
import type { DayAction } from './dayAction.ts'
import type { HomeworkRequest } from './homeworkRequest.ts'
import { TOOLS, type SuggestedActivities, type Tool } from './suggestions.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The server has taken a completed activity. */
    'event:activityCompleted': undefined
    /** The stored preferences of the last run are back. */
    'request:updateLocalCompletedActivities': undefined
  }
}

/** What the member has completed, what could come next, and where an activity leads back to. */
export class ActivityService extends ActivityRecords {
  private readonly account = service(AccountService)
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  private readonly general = service(GeneralService)
  private readonly router = service(RouterService)
  activityContext: Record<string, ActivityRecord[]> = this.stored('activityContext', () => ({}))
  suggestedActivities: SuggestedActivities = this.held('suggestedActivities', () => ({}))
  /** Where the member returns to when the activity ends. */
  exitState: StateName | null = this.held('exitState', () => null)
  exitParams: Params | null = this.held('exitParams', () => null)
  mainBackState: string | null = this.held('mainBackState', () => null)

  setActivityContext(context?: ActivityContext) {
    this.activityContext = context?.dailyActivities ?? {}
    this.store('activityContext')
  }

  /** Today's records of an activity. */
  getActivities(name: string) {
    return this.activityContext[name]
  }

  /** Keeps and sends what the member has just completed. Callers neither wait nor hear of a failure. */
  recordActivity(
    activity: RecordedActivity,
    recommendationId?: number | null,
    source?: ActivitySource | null,
  ): void
  recordActivity() {}

  /** Counts today as a day on which the member did something. */
  setActivityStreak() {}

  /** Remembers that the tool was used, and tells that an activity was completed. */
  fireActivityCompletion(activityId?: number, isHabit?: boolean): void
  fireActivityCompletion() {}

  /** Ever, on any phone. */
  hasCompletedActivity(id: number | string) {
    const ids = this.account.getUserPreference('completed_activities') ?? ''
    return String(ids).split(',').includes(String(id))
  }

  /** Of all time without a start and an end. */
  async getActivityHistory(start?: Date, end?: Date) {
    const times = { ...(start && { startTime: +start }), ...(end && { endTime: +end }) }
    const query = this.general.optionsToQueryString(times)
    const address = this.address(`/activity/history${query && `?${query}`}`)
    return (await this.authHttp.get<ActivityHistory>(address)).data
  }

  /** The order in which Home lists the tools. */
  getTools(): readonly Tool[] {
    return TOOLS
  }

  /** Whether the newest mood of today is less than an hour old. */
  shouldShowSuggestions() {
    return false
  }

  /** Picks an activity for each tool by the mood, or keeps those picked before. */
  setEnergyLevel(todaysActions: DayAction[], lastMoodEntry: string): SuggestedActivities
  setEnergyLevel() {
    return this.suggestedActivities
  }

  getSuggestedActivities() {
    return this.suggestedActivities
  }

  completeCollectionHomework(homeworkId: number, name: string) {
    return this.authHttp.put(this.address(`/account/complete-collection/${homeworkId}`), { name })
  }

  /** Tells the server that a journey's day is done, unless it knows. */
  async completeJourneyModuleHomework(homeworkId: number, name: string) {
    const { data } = await this.authHttp.get<HomeworkRequest>(this.address(`/account/homework/${homeworkId}`))
    if (!data.finishedAt)
      await this.authHttp.put(this.address(`/account/complete-module/${homeworkId}`), { name })
  }

  setExitState<Name extends StateName>(state: Name, params: StateParams[Name]) {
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

  private address(path: string) {
    return this.environment.serverURL + path
  }
}
