import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import type { CircleOfSupportContext } from './supporter.ts'

export class CircleSupportService extends MemberService {
  private readonly navigation = service(NavigationService)
  circleOfSupportContext: CircleOfSupportContext | null = this.stored('circleOfSupportContext', () => null)
  protected override readonly contextParts: ContextParts = {
    circleOfSupportContext: {
      form: { supporters: [] },
      take: (supporters) => this.setCircleOfSupportContext(supporters),
    },
  }

  setCircleOfSupportContext(context?: CircleOfSupportContext | null) {
    this.circleOfSupportContext = context ?? null
    this.store('circleOfSupportContext')
  }

  hasSupporters() {
    return (this.circleOfSupportContext?.supporters.length ?? 0) > 0
  }

  goToCircleSupport() {
    return this.navigation.navigate(this.hasSupporters() ? 'app.circle-support' : 'app.circle-support-wizard')
  }

  /** From a journey's day, whose activity is done when the tool has been set up already. */
  goToActivity() {
    const activity = 'COMPLETED_ANXIETY_CIRCLE_OF_SUPPORT_WIZARD'
    if (this.hasSupporters()) broadcast('request:checkPathProgressActivity', { activity })
    return this.goToCircleSupport()
  }
}
