import { service } from '../../foundation/reactive.ts'
import { voiceShortcuts } from '../../platform/voiceShortcuts.ts'
import { GeneralService } from '../core/generalService.ts'
import { notAvailable } from '../core/notAvailable.ts'
import { AccountConsent } from './consent.ts'

/** What comes up now and then in a member's life with the app. */
export abstract class AccountOccasions extends AccountConsent {
  /** From calendar day to calendar day. */
  getDaysSinceSignup() {
    const { user } = this.accountUser
    if (!user) return 0
    const general = service(GeneralService)
    const day = (date: Date) => Date.parse(general.getDayString(date))
    return general.getDifferenceInDays(day(new Date(user.createdAtStr)), day(new Date()))
  }

  disabledStreak() {
    return this.getUserPreference('disable_streak') === 'true'
  }

  canUseSiriNotifications() {
    return this.environment.isIos() && !!voiceShortcuts.client
  }

  /** After something went well: asks for a rating in the store, seldom enough. */
  checkForRatingPrompt() {}

  forceAppRatingPrompt() {}

  /** Lets the member send a report of a week by e-mail. Fulfilled when the window closes. */
  exportProgressHistory(): Promise<void> {
    return notAvailable()
  }
}
