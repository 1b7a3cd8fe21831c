import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { reportUnlessHttp } from '../core/httpReply.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import type { HabitDataEntry } from '../habits/habit.ts'
import type { PastActivity } from './activity.ts'
import type { DayAction } from './dayAction.ts'
import { pastActions, todaysActions } from './dayActions.ts'
import type { SkillContext } from './skillContext.ts'

/** The member's levels, and what they have done today. */
export class SkillsService extends MemberService {
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  skillContext: SkillContext | undefined = this.stored('skillContext', () => undefined)
  /** Newest first. */
  todaysActions: DayAction[] = this.held('todaysActions', () => [])
  suggestedActivityId: number | string | null = this.held('suggestedActivityId', () => null)
  protected override readonly contextParts: ContextParts = {
    skillContext: { form: {}, take: (skills) => this.setSkillContext(skills) },
  }

  setSkillContext(context?: SkillContext) {
    this.skillContext = context
    if (context) this.store('skillContext')
  }

  /** 0 to 7. */
  getSkillLevel(category: 'goals' | 'health' | 'relax' | 'thoughts' | 'hope') {
    return this.skillContext?.[`${category === 'health' ? 'habits' : category}Level`] ?? 0
  }

  /** What the next tool screen marks as suggested: a habit's id or an activity's name. */
  setSuggestedActivityId(id: number | string | null = null) {
    this.suggestedActivityId = id
  }

  getSuggestedActivityId() {
    return this.suggestedActivityId
  }

  unsetSuggestedActivityId() {
    this.suggestedActivityId = null
  }

  /** Lists anew what the member has done today: ratings, steps of goals and activities. */
  recreateTodaysActions() {
    this.todaysActions = todaysActions()
  }

  getTodaysActions() {
    return this.todaysActions
  }

  /** The newest mood of today. */
  getLastMoodRatingObj() {
    return this.todaysActions.find(({ actionClass }) => actionClass === 'mood')
  }

  /** What was done on another day, newest first. */
  createActionsWithData(entries: HabitDataEntry[], activities: PastActivity[]) {
    return pastActions(entries, activities)
  }

  /** Asks the server for the levels. Without an answer the held ones stay. */
  async checkForLevelUp() {
    if (!this.environment.isOnline()) return
    try {
      this.setSkillContext((await this.authHttp.get<SkillContext>('/skills/context')).data)
    } catch (error) {
      reportUnlessHttp(error, 'The levels cannot be renewed')
    }
  }
}
