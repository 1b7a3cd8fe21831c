import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import type { CalmingStrategiesContext } from './calmingReminder.ts'

export class CalmingService extends MemberService {
  private readonly navigation = service(NavigationService)
  calmingStrategiesContext: CalmingStrategiesContext | null = this.stored(
    'calmingStrategiesContext',
    () => null,
  )
  protected override readonly contextParts: ContextParts = {
    calmingStrategiesContext: {
      form: { reminders: [] },
      take: (reminders) => this.setCalmingStrategiesContext(reminders),
    },
  }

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
