import { MemberService } from './memberService.ts'
import type { Meditation } from './relaxService.ts'

export interface ActivityContext {
  /** What was done today, by activity name. */
  dailyActivities?: Record<string, ActivityRecord[]>
}

export interface ActivityRecord {
  activityId?: number
  recordedAt: string
}

export class ActivityService extends MemberService {
  activityContext: Record<string, ActivityRecord[]> = this.stored('activityContext', () => ({}))
  /** What waits to be sent. */
  offlineActivities: unknown[] = this.stored('offlineActivities', () => [])
  meditationActivities: Meditation[] = this.held('meditationActivities', () => [])
  /** Where the member returns to when the activity ends. */
  exitState: string | null = this.held('exitState', () => null)
  exitParams: Record<string, unknown> | null = this.held('exitParams', () => null)
  mainBackState: string | null = this.held('mainBackState', () => null)

  setActivityContext(context?: ActivityContext) {
    this.activityContext = context?.dailyActivities ?? {}
    this.store('activityContext')
  }

  /** The exercises of the server's catalogue count as activities too. */
  setMeditationActivities(meditations: Meditation[]) {
    this.meditationActivities = meditations
  }
}
