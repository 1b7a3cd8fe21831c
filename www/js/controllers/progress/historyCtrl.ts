import type { ActivityHistory } from '../../clientservices/activities/activity.ts'
import { ActivityCatalogue } from '../../clientservices/activities/activityCatalogue.ts'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { FeelingsService } from '../../clientservices/habits/feelingsService.ts'
import { HabitDataService } from '../../clientservices/habits/habitDataService.ts'
import { addToBuckets, emptyBuckets } from '../../clientservices/progress/activityBuckets.ts'
import { dayNumber, dayString, startOfDay } from '../../clientservices/progress/chartDays.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'

const PIECE = 30

/**
 * Fetches what the member has recorded and done. Ratings go to the habits' service, which also has those that the
 * server does not know yet; activities stay here.
 */
export class HistoryCtrl extends Controller {
  private readonly activities = service(ActivityService)
  private readonly catalogue = service(ActivityCatalogue)
  private readonly environment = service(Environment)
  private readonly general = service(GeneralService)
  private readonly feelings = service(FeelingsService)
  private readonly ratings = service(HabitDataService)
  readonly activityHistory = emptyBuckets()
  /** How often something has come. */
  arrivals = 0
  private requests = 0
  private readonly knownDays = new Set<number>()

  constructor() {
    super()
    // It brings the latest days only, in place of all that was known.
    this.on('event:userContextInitialized', () => this.knownDays.clear())
  }

  /** There is a chart to show. */
  get loaded() {
    return this.arrivals > 0
  }

  get isLoading() {
    return this.requests > 0
  }

  /** From one time to another, or the latest days. Answers whether it has come; offline, the member is told. */
  async loadActivityHistory(start?: Date, end?: Date) {
    return requireNetwork('HOME_OFFLINE_PROGRESS_ALERT') && this.fetch(start, end)
  }

  /** Fetches days that are in sight and have not come, for instance because there was no network. False after a failure. */
  async loadMissing(days: readonly number[]) {
    const missing = days.filter((day) => !this.knownDays.has(day))
    if (missing.length === 0 || this.isLoading || !this.environment.isOnline()) return true
    return this.fetch(startOfDay(missing.at(-1)! - PIECE), startOfDay(missing.at(-1)! + 1))
  }

  private async fetch(start?: Date, end?: Date) {
    this.requests++
    try {
      const history = await this.activities.getActivityHistory(start, end)
      if (this.hasEnded) return false
      this.take(history, this.wholeDaysOf(history, start, end))
      this.arrivals++
      return true
    } catch (error) {
      reportUnlessHttp(error, 'The history cannot be shown')
      return false
    } finally {
      this.requests--
    }
  }

  private take({ activityHistory, dailyHabitData }: ActivityHistory, days: number[]) {
    const { data, habitSubValues } = dailyHabitData
    const sort = () =>
      addToBuckets(this.activityHistory, activityHistory, this.catalogue, (date) =>
        this.general.getDayString(date),
      )
    sort()
    // The exercises of the server's catalogue may become known later.
    if (this.catalogue.getActivitiesByType('relax').length === 0)
      this.catalogue.onceMeditationActivitiesSet(sort)
    this.feelings.updateMoodHabitSubValues(habitSubValues)
    const ratings = Object.values(data).flatMap((habits) => Object.values(habits).flat())
    this.ratings.addHabitDays(days.map(dayString), ratings)
    days.forEach((day) => this.knownDays.add(day))
  }

  /**
   * Those of which it has every rating, by the clock of the phone: the server names days by the zone that the member
   * has chosen. Of the day with the end it has only the first moment.
   */
  private wholeDaysOf({ dailyHabitData }: ActivityHistory, start?: Date, end?: Date) {
    const numberOf = (time: Date) => dayNumber(this.general.getDayString(time))
    // The latest days begin in the middle of one.
    const first = start ? numberOf(start) : Math.min(...Object.keys(dailyHabitData.data).map(dayNumber)) + 1
    const last = end ? numberOf(end) - 1 : numberOf(new Date())
    return Array.from({ length: last - first + 1 }, (_, place) => first + place)
  }
}
