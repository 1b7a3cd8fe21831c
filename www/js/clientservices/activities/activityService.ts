import type { StateName, StateParams } from '../../app.routes.ts'
import { service } from '../../foundation/reactive.ts'
import type { Params } from '../../router/addresses.ts'
import { ChangeRefused } from '../../router/change.ts'
import type { ActivityHistory } from './activity.ts'
import { ActivitySuggestions } from './activitySuggestions.ts'
import type { HomeworkRequest } from './homeworkRequest.ts'
import { SkillsService } from './skillsService.ts'
import { TOOLS, type Tool } from './suggestions.ts'

const HOUR = 60 * 60 * 1000

/** What the member has completed, what could come next, and where an activity leads back to. */
export class ActivityService extends ActivitySuggestions {
  /** Where the member returns to when the activity ends. */
  exitState: StateName | null = this.held('exitState', () => null)
  exitParams: Params | null = this.held('exitParams', () => null)
  mainBackState: string | null = this.held('mainBackState', () => null)

  /** Of all time without a start and an end. */
  async getActivityHistory(start?: Date, end?: Date) {
    const times = { ...(start && { startTime: +start }), ...(end && { endTime: +end }) }
    const query = this.general.optionsToQueryString(times)
    const address = `/activity/history${query && `?${query}`}`
    return (await this.authHttp.get<ActivityHistory>(address)).data
  }

  /** The order in which Home lists the tools. */
  getTools(): readonly Tool[] {
    return TOOLS
  }

  /** Whether the newest mood of today is less than an hour old. */
  shouldShowSuggestions() {
    const mood = service(SkillsService).getLastMoodRatingObj()
    return mood !== undefined && Date.now() - Number(mood.actionTimestamp) < HOUR
  }

  completeCollectionHomework(homeworkId: number, name: string) {
    return this.authHttp.put(`/account/complete-collection/${homeworkId}`, { name })
  }

  /** Tells the server that a journey's day is done, unless it knows. */
  async completeJourneyModuleHomework(homeworkId: number, name: string) {
    const { data } = await this.authHttp.get<HomeworkRequest>(`/account/homework/${homeworkId}`)
    if (!data.finishedAt) await this.authHttp.put(`/account/complete-module/${homeworkId}`, { name })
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

  /** To the screen that the activity was started for, or Home. Fulfilled also when the member goes elsewhere. */
  async goToExitState() {
    const { exitState, exitParams } = this
    this.clearExitState()
    try {
      // By way of Home: the way back then leads there, and not into the tool again.
      await this.router.go('app.home')
      if (exitState) await this.router.go(exitState, exitParams ?? {})
    } catch (error) {
      if (!(error instanceof ChangeRefused)) throw error
    }
  }

  /** The address that the member came from when a tool's main screen opened. */
  setMainBackState(address: string) {
    this.mainBackState = address
  }

  getMainBackState() {
    return this.mainBackState
  }
}
