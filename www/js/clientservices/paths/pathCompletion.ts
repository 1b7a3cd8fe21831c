import { broadcast, on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import type { RecordedActivity } from '../activities/activity.ts'
import { ActivityCatalogue } from '../activities/activityCatalogue.ts'
import { AnalyticsService } from '../core/analyticsService.ts'
import { GeneralService } from '../core/generalService.ts'
import { reportUnlessHttp } from '../core/httpReply.ts'
import { OfflineQueue } from '../core/offlineQueue.ts'
import type { GoalContext } from '../goals/goal.ts'
import { pathDayCompleteModal } from './modals.ts'
import type {
  PathActivityType,
  PathContext,
  PathDay,
  PathDayActivity,
  PathProgress,
  PathsFeedback,
} from './path.ts'
import { markActivity } from './pathProgress.ts'
import { RecentChanges } from '../session/recentChanges.ts'
import { PathRecords } from './pathRecords.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** An activity was recorded: it may complete one of a journey. */
    'request:checkPathProgressActivity': {
      activity: RecordedActivity
      /** The server's record of it. */
      accountActivityId?: number
      habitDataId?: number
      /** Completes nothing, and only celebrates a day that is done with it. */
      showModalOnly?: boolean
    }
    /** A journey's day is done that the care team had given as homework. */
    'request:completePathDayHomework': undefined
  }
}

/** So many steps make a plan. */
const STEPS_OF_A_PLAN = 5

/** Of these two, either one does where a journey asks for the other. */
const TWINS: Record<string, string> = {
  COMPLETED_ABC_THOUGHT_RECORD: 'COMPLETED_ABC_PLUS_THOUGHT_RECORD',
  COMPLETED_ABC_PLUS_THOUGHT_RECORD: 'COMPLETED_ABC_THOUGHT_RECORD',
}

/** These belong to the journey's own screens, whatever homework is open. */
const OWN_TYPES: PathActivityType[] = ['LESSON', 'AUDIO', 'INFOCARD', 'SET_MOTIVATION']

/** Completes the activities of journeys: those of their own screens, and what was done in other tools. */
export abstract class PathCompletion extends PathRecords {
  protected readonly account = service(AccountService)
  protected readonly catalogue = service(ActivityCatalogue)
  private readonly analytics = service(AnalyticsService)
  protected readonly general = service(GeneralService)
  private readonly observers: (() => void)[] = []
  accountSubGoals: GoalContext['accountSubGoals'] = this.held('accountSubGoals', () => ({}))
  requestUserContextRefresh = this.held('requestUserContextRefresh', () => false)
  private readonly completed = new RecentChanges<PathProgress>()

  private readonly feedback = new OfflineQueue<PathsFeedback>({
    key: 'offlinePathsFeedback',
    about: () => 'feedback',
    send: ([feedback]) => this.authHttp.post('/paths/feedback', feedback),
    refused: () => {},
  })

  constructor() {
    super()
    on('request:checkPathProgressActivity', ({ activity, accountActivityId, habitDataId, showModalOnly }) =>
      this.checkPathProgress('ACTIVITY', activity, accountActivityId, habitDataId, showModalOnly),
    )
  }

  /** One that was asked for earlier does not know what has completed since: that stays complete. */
  override setPathContext(context: PathContext = { paths: [] }) {
    const { pathProgress = [] } = context
    const missing = this.completed.latest.filter((record) => !isIn(pathProgress, record))
    super.setPathContext(
      missing.length > 0 ? { ...context, pathProgress: [...pathProgress, ...missing] } : context,
    )
  }

  /** Completes the journey's activity that the member has just done in another tool, if there is one. */
  checkPathProgress(
    type: PathActivityType,
    activity?: RecordedActivity,
    accountActivityId?: number,
    habitDataId?: number,
    showModalOnly = false,
    isTwin = false,
  ) {
    const found = this.findCompleted(type, activity)
    if (found && showModalOnly && this.checkLastPathDayActivity(found)) return
    if (found && !showModalOnly) {
      const { pathId, pathDayId, id } = found
      void this.completePathActivity(pathId, pathDayId, id, accountActivityId, habitDataId)
    }
    const twin = typeof activity === 'string' && !isTwin && TWINS[activity]
    if (twin) this.checkPathProgress(type, twin, accountActivityId, habitDataId, showModalOnly, true)
  }

  checkPathMoodProgress(habitDataId?: number, showModalOnly?: boolean) {
    this.checkPathProgress('MOOD', undefined, undefined, habitDataId, showModalOnly)
  }

  checkPathHealthProgress(habitDataId?: number, showModalOnly?: boolean) {
    this.checkPathProgress('HEALTH', undefined, undefined, habitDataId, showModalOnly)
  }

  /** The member has written why a goal matters to them. */
  checkPathMotivationProgress() {
    if (this.account.getUserPreference('set_goal_motivation') !== 'true') return
    this.checkPathProgress('SET_MOTIVATION', undefined, undefined, undefined, true)
    this.checkPathProgress('SET_MOTIVATION')
  }

  /** The steps of all goals, by day. */
  setAccountSubGoals(steps: GoalContext['accountSubGoals']) {
    this.accountSubGoals = steps
  }

  /** Whether the member has planned enough steps for the journeys that ask for a plan. */
  checkPathGoalProgress() {
    return Object.values(this.accountSubGoals).flat().length >= STEPS_OF_A_PLAN
  }

  /** Calls the function, for good, whenever an activity of a journey completes. */
  onCompletedPathActivity(run: () => void) {
    this.observers.push(run)
  }

  /** The next completed activity changes more than the journeys: the user context is then fetched anew. */
  setRequestUserContextRefresh() {
    this.requestUserContextRefresh = true
  }

  clearRequestUserContextRefresh() {
    this.requestUserContextRefresh = false
  }

  /** Never rejects. What does not reach the server stays open, to be done again. */
  async completePathActivity(
    pathId: number,
    pathDayId: number,
    pathDayActivityId: number,
    accountActivityId?: number,
    habitDataId?: number,
  ) {
    if (isIn(this.getPathProgress(), { pathDayActivityId })) return
    this.analytics.eventTrack('completedPathActivity', { category: 'paths' })
    const completed = { pathId, pathDayId, pathDayActivityId, habitDataId, accountActivityId }
    try {
      const { data } = await this.authHttp.post<PathProgress[]>('/paths/completeActivity', completed)
      this.applyPathProgresses(data)
      for (const run of this.observers) run()
    } catch (error) {
      reportUnlessHttp(error, 'A completed activity is not shown as such')
    }
  }

  /** Completes what was done on a screen of the journey, and celebrates the day when it was the last of it. */
  finishActivity(activity: PathDayActivity) {
    void this.completePathActivity(activity.pathId, activity.pathDayId, activity.id)
    this.checkLastPathDayActivity(activity)
  }

  /** Celebrates the day when the activity is its last one, and answers whether it is. */
  checkLastPathDayActivity({ id, pathDayId }: PathDayActivity) {
    const day = this.getPathDayById(pathDayId)
    const last = day?.pathDayActivities.at(-1)
    if (!day || last?.id !== id) return false
    // Without a network the activity stays open, and the day with it.
    if (last.complete || this.environment.isOnline()) void this.showPathDayCompleteModal(day)
    return true
  }

  /** Only the latest answer counts. It waits until the server has it. */
  savePathsFeedBack(feedback: PathsFeedback) {
    this.feedback.remove(() => true)
    return this.feedback.add(feedback)
  }

  private async showPathDayCompleteModal(day: PathDay) {
    this.account.setUserPreference('last_completed_path_date', this.general.getTodayString())
    this.account.setUserPreference('last_completed_path_day_id', day.id)
    this.analytics.eventTrack('completedPathDay', { category: 'paths' })
    try {
      await pathDayCompleteModal.show(day)
    } catch {
      // It is open already.
      return
    }
    if (this.activeHomeworkRequest?.homeworkId) broadcast('request:completePathDayHomework')
    broadcast('request:refreshPathsContext')
    broadcast('request:refreshFeedContext')
  }

  private applyPathProgresses(records?: PathProgress[]) {
    if (!records) return console.warn('No path progresses received from completeActivity')
    this.pathContext.pathProgress ??= []
    for (const record of records) {
      this.completed.note(record)
      // Two reports at once complete it twice.
      if (!isIn(this.pathContext.pathProgress, record)) this.pathContext.pathProgress.push(record)
      markActivity(this.pathContext, record)
      this.updatePathProgress()
    }
    // What the member has told before may be next.
    setTimeout(() => this.checkPathMotivationProgress())
    broadcast('request:refreshFeedContext')
    if (!this.requestUserContextRefresh) return
    broadcast('event:userContextRefreshRequest')
    this.clearRequestUserContextRefresh()
  }

  private findCompleted(type: PathActivityType, activity?: RecordedActivity): PathDayActivity | undefined {
    const { homeworkId, pathId, pathDayId } = this.activeHomeworkRequest ?? {}
    const id = this.catalogue.getIdForActivity(activity)
    const isOfCollection = typeof activity === 'object' && activity.type === 'collection'
    if (homeworkId && !OWN_TYPES.includes(type) && !isOfCollection) {
      const day = this.getPathById(pathId!)?.pathDays.find((other) => other.id === pathDayId)
      const asked = day?.pathDayActivities.find(({ activityId }) => id !== undefined && activityId === id)
      return asked ?? day?.pathDayActivities.find(({ complete }) => !complete)
    }
    const found = this.findNext((next) => next.type === type && (type !== 'ACTIVITY' || isSame(next, id)))
    const isGoal = typeof activity === 'string' && this.catalogue.getCategoryForActivity(activity) === 'goals'
    if (found || !isGoal || !this.checkPathGoalProgress()) return found
    return this.findNext((next) => next.type === 'GOAL_SETTING')
  }

  /**
   * Of each journey only the first open activity of the first open day can complete from elsewhere. But the
   * member may have skipped that day: the one from which they have opened the tool comes first.
   */
  private findNext(fits: (activity: PathDayActivity) => boolean) {
    const day = this.getPathDayById(this.activeHomeworkRequest?.pathDayId ?? 0)
    const nextOfDay = day?.pathDayActivities.find(({ complete }) => !complete)
    const others = this.getIncompletePaths().map(({ id }) => this.getNextActivityByPath(id))
    return [nextOfDay, ...others].find((next) => next && fits(next))
  }
}

function isIn(progress: PathProgress[], { pathDayActivityId }: Pick<PathProgress, 'pathDayActivityId'>) {
  return progress.some((record) => record.pathDayActivityId === pathDayActivityId)
}

function isSame({ activityId }: PathDayActivity, id?: number) {
  return id !== undefined && activityId === id
}
