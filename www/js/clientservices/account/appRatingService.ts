import { Service, service } from '../../foundation/reactive.ts'
import { appStore } from '../../platform/appStore.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { t } from '../../texts.ts'
import { GeneralService } from '../core/generalService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { AccountService } from './accountService.ts'
import { PreferencesService } from './preferencesService.ts'

const DAYS_BEFORE_RATING = 2

/** Asks members now and then what they think of the app. */
export class AppRatingService extends Service {
  private readonly account = service(AccountService)
  private readonly overlays = service(OverlayService)
  private readonly preferences = service(PreferencesService)

  /** After something went well: asks for a rating in the store, seldom enough. */
  checkForRatingPrompt() {
    const hasDecided = (this.preferences.getUserPreference('viewed_rate_app_popup') || 'false') !== 'false'
    const wasAskedToday = plainStore.get('lastAppRatingDay') === service(GeneralService).getTodayString()
    if (hasDecided || wasAskedToday || !appStore.hasReviews) return
    if (this.account.getDaysSinceSignup() >= DAYS_BEFORE_RATING) this.forceAppRatingPrompt()
  }

  /** The question is the app's own. Whoever says yes comes to the phone's dialog, which tells nothing back. */
  forceAppRatingPrompt() {
    plainStore.set('lastAppRatingDay', service(GeneralService).getTodayString())
    const decide = () => void this.preferences.setUserPreference('viewed_rate_app_popup', true)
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
}
