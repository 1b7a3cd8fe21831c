import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { ActivityCatalogue } from '../activities/activityCatalogue.ts'
import { MemberService } from '../core/memberService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import type { PathDayActivity } from './path.ts'
import { PathCompletion } from './pathCompletion.ts'
import { PathService } from './pathService.ts'

/** An activity of a journey that is done once the member tracks a certain habit, whenever they add it. */
export class MeditationHabit extends MemberService {
  private readonly catalogue = service(ActivityCatalogue)
  private readonly completion = service(PathCompletion)
  private readonly paths = service(PathService)
  awaited?: PathDayActivity = this.held('awaited', () => undefined)

  constructor() {
    super()
    on('event:addedHabits', ({ habitIds }) => this.check(habitIds))
  }

  /** To the habits. Members who track it already are done as soon as that screen is open. */
  start(activity: PathDayActivity) {
    this.awaited = activity
    void service(NavigationService).navigate('app.paths-habits')
  }

  private check(habitIds: number[]) {
    const { awaited } = this
    const habitId = this.catalogue.getActivityById(awaited?.activityId)?.habitId
    if (!awaited || !habitId || !habitIds.includes(habitId)) return
    this.awaited = undefined
    if (!this.paths.getPathDayActivityById(awaited.id)?.complete) this.completion.finishActivity(awaited)
  }
}
