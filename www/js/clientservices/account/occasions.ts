import { service } from '../../foundation/reactive.ts'
import { appStore } from '../../platform/appStore.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { voiceShortcuts } from '../../platform/voiceShortcuts.ts'
import { t } from '../../texts.ts'
import { GeneralService } from '../core/generalService.ts'
import { exportModal } from '../progress/modals.ts'
import { AccountDeletion } from './deletion.ts'

const DAYS_BEFORE_RATING = 2

/** What comes up now and then in a member's life with the app. */
export abstract class AccountOccasions extends AccountDeletion {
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
  checkForRatingPrompt() {
    const hasDecided = (this.getUserPreference('viewed_rate_app_popup') || 'false') !== 'false'
    const wasAskedToday = plainStore.get('lastAppRatingDay') === service(GeneralService).getTodayString()
    if (hasDecided || wasAskedToday || !appStore.hasReviews) return
    if (this.getDaysSinceSignup() >= DAYS_BEFORE_RATING) this.forceAppRatingPrompt()
  }

  /** The question is the app's own. Whoever says yes comes to the phone's dialog, which tells nothing back. */
  forceAppRatingPrompt() {
    plainStore.set('lastAppRatingDay', service(GeneralService).getTodayString())
    const decide = () => void this.setUserPreference('viewed_rate_app_popup', true)
    const rate = () => {
      decide()
      appStore.askForReview()
    }
    void this.overlays.popup.show({
      title: t('APPRATE_TITLE'),
      template: t('APPRATE_MESSAGE'),
      buttons: [
        { text: t('APPRATE_CANCEL_BUTTON_LABEL'), type: 'button-cancel', onTap: decide },
        { text: t('APPRATE_LATER_BUTTON_LABEL'), type: 'button-cancel' },
        { text: t('APPRATE_RATE_BUTTON_LABEL'), onTap: rate },
      ],
    })
  }

  /** Lets the member send a report of a week by e-mail. Fulfilled when the window closes. */
  exportProgressHistory(): Promise<void> {
    return exportModal.open().catch(() => {})
  }
}
