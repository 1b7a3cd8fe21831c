import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { AppRatingService } from '../account/appRatingService.ts'
import { PreferencesService } from '../account/preferencesService.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { GeneralService } from '../core/generalService.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { OfflineQueue } from '../core/offlineQueue/offlineQueue.ts'
import { RouterService } from '../shell/routerService.ts'
import type {
  ActivityContext,
  ActivityDefinition,
  ActivityHistory,
  ActivityRecord,
  ActivitySource,
  OfflineActivity,
  RecordedActivity,
} from './activity.ts'
import { ActivityCatalogue } from './activityCatalogue.ts'
import { donateShortcut } from './activityShortcuts.ts'
import { nextStreak } from './streak.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The server has taken a completed activity. */
    'event:activityCompleted': undefined
  }
}

const RATING_AFTER_DAYS = 7
const LONGEST_REQUEST = 10_000

/** Keeps, counts and sends what the member completes. */
export class ActivityService extends MemberService {
  private readonly account = service(AccountService)
  private readonly rating = service(AppRatingService)
  private readonly preferences = service(PreferencesService)
  private readonly authHttp = service(AuthHttp)
  private readonly catalogue = service(ActivityCatalogue)
  private readonly environment = service(Environment)
  private readonly general = service(GeneralService)
  private readonly router = service(RouterService)
  /** What was done today, by activity name. */
  activityContext: Record<string, ActivityRecord[]> = this.stored('activityContext', () => ({}))
  protected override readonly contextParts: ContextParts = {
    activityContext: { form: {}, take: (activities) => this.setActivityContext(activities) },
  }

  /** The server's reply is the id of its record, for one that has just been completed. */
  private readonly queue = new OfflineQueue<OfflineActivity, number | undefined>({
    key: 'offlineActivities',
    about: ({ localId }) => localId,
    together: true,
    // Only with the others does it carry its time: an earlier one may have held it up, even over midnight.
    send: (activities, areNew) =>
      areNew && Date.now() - Date.parse(activities[0].timestamp) < LONGEST_REQUEST / 2
        ? this.post(activities[0])
        : this.postAll(activities),
    delivered: (recordId, activities) => {
      if (recordId === undefined) this.followLate(activities)
      else this.follow(activities[0], recordId)
    },
    // It stays in today's list until the next user context.
    refused: () => {},
  })

  get offlineActivities() {
    return this.queue.entries
  }

  /** What it does not know yet lies over it. */
  setActivityContext(context?: ActivityContext) {
    this.activityContext = { ...context?.dailyActivities }
    for (const activity of this.queue.latest) {
      this.nameRecordOf(activity)
      this.addToToday(activity)
    }
    this.store('activityContext')
  }

  /** Today's records of an activity. */
  getActivities(name: string) {
    const today = this.general.getTodayString()
    // The app may have been open, or without a network, since yesterday.
    const ofToday = this.activityContext[name]?.filter(
      ({ recordedAt }) => this.general.getDayString(new Date(recordedAt)) === today,
    )
    return ofToday?.map((record) => ({ activityId: this.catalogue.getIdForActivity(name), ...record }))
  }

  /** Keeps and sends what the member has just completed. Callers neither wait nor hear of a failure. */
  recordActivity(
    activity: RecordedActivity,
    recommendationId?: number | null,
    source?: ActivitySource | null,
  ) {
    if (!this.account.isLoggedIn()) return
    const completed: OfflineActivity = {
      localId: crypto.randomUUID(),
      activity,
      timestamp: new Date().toISOString(),
      ...(recommendationId && { recommendationId }),
      ...(source && { source }),
      wasOnline: this.environment.isOnline(),
    }
    this.addToToday(completed)
    this.store('activityContext')
    this.setActivityStreak()

    const id = this.idOf(activity)
    const entry = this.catalogue.getActivityById(id)
    if (entry && this.environment.canUseSiriNotifications()) donateShortcut(entry)
    if (entry && this.isWorthARating(entry)) this.rating.checkForRatingPrompt()
    this.addUserTool(id)
    if (id !== undefined) this.updateCompletedActivities(id)

    void this.queue.add(completed)
  }

  /** Counts today as a day on which the member did something. */
  setActivityStreak() {
    const last = this.preferences.getUserPreference('last_completed_engagement_date')
    // A day string names a day wherever the phone is; a time is to be seen from here.
    const lastDay = last && last.length > 10 ? this.general.getDayString(new Date(last)) : last
    const today = this.general.getTodayString()
    const count = nextStreak(today, lastDay, this.preferences.getUserPreference('engagement_streak_count'))
    if (count) this.preferences.setUserPreference('engagement_streak_count', count)
    this.preferences.setUserPreference('last_completed_engagement_date', today)
  }

  /** Remembers that the tool was used, and tells that an activity was completed. */
  fireActivityCompletion(activityId?: number, isHabit?: boolean) {
    this.addUserTool(activityId, isHabit)
    broadcast('event:activityCompleted')
  }

  /** Adds the kind of the activity to the tools that the member has used. */
  addUserTool(activityId?: number, isHabit = false) {
    const tools = listOf(this.preferences.getUserPreference('tools'))
    const ofCatalogue = this.catalogue.isHopePost(activityId)
      ? 'hope'
      : this.catalogue.getActivityById(activityId)?.type
    const kind = isHabit ? 'habits' : ofCatalogue
    if (kind && !tools.includes(kind)) this.preferences.setUserPreference('tools', [...tools, kind].join())
  }

  /** The ids of what the member has completed at least once, on any phone. */
  get completedActivities() {
    const ids = listOf(this.preferences.getUserPreference('completed_activities')).map(Number)
    return ids.filter((id) => id > 0)
  }

  hasCompletedActivity(id: number | string) {
    return this.completedActivities.includes(Number(id))
  }

  updateCompletedActivities(id: number) {
    if (this.hasCompletedActivity(id)) return
    this.preferences.setUserPreference('completed_activities', [...this.completedActivities, id].join())
  }

  /** Of all time without a start and an end. */
  async getActivityHistory(start?: Date, end?: Date): Promise<ActivityHistory> {
    const times = { ...(start && { startTime: +start }), ...(end && { endTime: +end }) }
    const query = this.general.optionsToQueryString(times)
    const address = `/activity/history${query && `?${query}`}`
    const { data } = await this.authHttp.get<Partial<ActivityHistory>>(address)
    // What is empty may be left out.
    const { activityHistory = {}, dailyHabitData } = data
    return { activityHistory, dailyHabitData: { data: {}, habitSubValues: [], ...dailyHabitData } }
  }

  private addToToday({ activity, timestamp, localId }: OfflineActivity) {
    const name = this.nameOf(activity)
    const list = this.activityContext[name] ?? []
    if (list.some((record) => record.localId === localId)) return
    const record = { recordedAt: timestamp, recordedAtString: String(new Date(timestamp)), localId }
    this.activityContext[name] = [...list, { ...record, activityId: this.idOf(activity) }]
  }

  /** The server need not know the phone's own ids, and may have noted when the request came. */
  private nameRecordOf({ activity, timestamp, localId }: OfflineActivity) {
    const isNear = ({ recordedAt }: ActivityRecord) =>
      Math.abs(+new Date(recordedAt) - +new Date(timestamp)) < LONGEST_REQUEST
    const list = this.activityContext[this.nameOf(activity)] ?? []
    if (list.some((record) => record.localId === localId)) return
    const record = list.find((other) => !other.localId && isNear(other))
    if (record) record.localId = localId
  }

  private nameOf(activity: RecordedActivity) {
    return typeof activity === 'string' ? activity : activity.name.toUpperCase()
  }

  private idOf(activity: RecordedActivity) {
    return typeof activity === 'string' ? this.catalogue.getIdForActivity(activity) : activity.id
  }

  private isWorthARating({ name, type }: ActivityDefinition) {
    const isNew = this.account.getDaysSinceSignup() < RATING_AFTER_DAYS
    const isOnJourney = this.router.current?.address.includes('paths')
    const wentWell = [type, name].some((kind) =>
      ['relax', 'thoughts', 'goals', 'ADD_PICTURE_TO_HOPE_FEED', 'ADD_POST_TO_HOPE_FEED'].includes(kind!),
    )
    return wentWell && !isNew && !isOnJourney
  }

  private async post({ activity, localId, recommendationId, source }: OfflineActivity) {
    const isName = typeof activity === 'string'
    const { data } = await this.authHttp.post<{ id: number }>('/account/activity/v2', {
      activityName: isName ? activity : activity.name.toUpperCase(),
      recommendationId,
      source,
      metadata: isName ? undefined : activity.metadata,
      localId,
    })
    return data.id
  }

  private async postAll(activities: OfflineActivity[]) {
    const sent = activities.map((activity) => ({ ...activity, wasOnline: undefined }))
    await this.authHttp.post('/account/offline', { activities: sent })
    return undefined
  }

  private follow({ activity, recommendationId }: OfflineActivity, accountActivityId: number) {
    broadcast('request:checkPathProgressActivity', { activity, accountActivityId })
    if (recommendationId) broadcast('event:userContextRefreshRequest')
    this.fireActivityCompletion(this.idOf(activity))
  }

  /** They have waited, for the network or because the first reply got lost. The user context tells the rest. */
  private followLate(activities: readonly OfflineActivity[]) {
    for (const { activity, wasOnline } of activities)
      if (wasOnline) broadcast('request:checkPathProgressActivity', { activity })
    broadcast('event:userContextRefreshRequest')
  }
}

const listOf = (joined = '') => joined.split(',').filter(Boolean)
