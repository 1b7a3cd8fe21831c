import { MemberService } from '../core/memberService.ts'

/** The member's level in each area, and how many actions it took. */
export type SkillContext = Record<`${SkillArea}Level` | `${SkillArea}LevelActions`, number>
type SkillArea = 'goals' | 'habits' | 'relax' | 'thoughts' | 'hope'

export class SkillsService extends MemberService {
  skillContext: SkillContext | undefined = this.stored('skillContext', () => undefined)
  /** Newest first. */
  todaysActions: unknown[] = this.held('todaysActions', () => [])
  suggestedActivityId: number | string | null = this.held('suggestedActivityId', () => null)

  setSkillContext(context?: SkillContext) {
    this.skillContext = context
    if (context) this.store('skillContext')
  }

  /** What the next tool screen marks as suggested. */
  setSuggestedActivityId(id: number | string | null = null) {
    this.suggestedActivityId = id
  }

  recreateTodaysActions() {}

  checkForLevelUp() {}
}
