import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { MemberService } from '../core/memberService.ts'
import { NavigationService } from '../shell/navigationService.ts'

export interface CalmingStrategiesContext {
  reminders: CalmingReminder[]
  /** What the app offers. */
  systemActivities?: CalmingActivity[]
}

export interface CalmingReminder {
  id: number
  title: string
  /** HH:mm */
  notificationTime: string
  /** Null while the reminder is off. */
  notificationId: number | null
  activities: CalmingActivity[]
}

/** One that is offered, or a reminder's own entry for it. */
export interface CalmingActivity {
  id: number
  calmingActivityId?: number
  name: string
  description?: string
  imageUrl?: string
  ordinate: number
  active?: boolean
  meditationActivityId?: number
  activityText?: string
}

export class CalmingService extends MemberService {
  private readonly navigation = service(NavigationService)
  calmingStrategiesContext: CalmingStrategiesContext | null = this.stored(
    'calmingStrategiesContext',
    () => null,
  )

  setCalmingStrategiesContext(context?: CalmingStrategiesContext | null) {
    this.calmingStrategiesContext = context ?? null
    this.store('calmingStrategiesContext')
  }

  hasReminders() {
    return (this.calmingStrategiesContext?.reminders.length ?? 0) > 0
  }

  goToCalmingStrategies() {
    return this.navigation.navigate(
      this.hasReminders() ? 'app.calming-strategies' : 'app.calming-strategies-wizard',
    )
  }

  /** From a journey's day, whose activity is done when the tool has been set up already. */
  goToActivity() {
    const activity = 'COMPLETED_ANXIETY_CALMING_STRATEGY_WIZARD'
    if (this.hasReminders()) broadcast('request:checkPathProgressActivity', { activity })
    return this.goToCalmingStrategies()
  }

  clear() {
    this.setCalmingStrategiesContext()
  }
}
