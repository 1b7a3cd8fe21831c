import { LocaleService } from '../../clientservices/account/localeService.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { AssessmentsService } from '../../clientservices/assessments/assessmentsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { LanguagesService } from '../../clientservices/core/languagesService.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

const CONFIRMATION = 3000

/** The language of the app, and of all that the server writes. */
export class LanguageCtrl extends ScreenCtrl {
  private readonly preferences = service(PreferencesService)
  readonly languages = service(LanguagesService)
    .getLanguagesConfig()
    .map(({ value, display, locale }) => ({ value, text: locale ? `${display} (${locale})` : display }))
  isLanguageUpdated = false
  private stopConfirming = () => {}

  /** None of them while the member has not chosen. */
  get language() {
    return this.preferences.getUserPreference('preferred_locale')?.toLowerCase() ?? 'en'
  }

  /** Texts of the server come anew once it knows the language, however long that takes. */
  async updateLanguage(value: string) {
    const isOnline = service(Environment).isOnline()
    const outcome = await service(LocaleService).setLocale(value)
    if (outcome === 'kept' && isOnline) await this.preferences.whenSent('preferred_locale')
    else if (outcome !== 'delivered') return
    // Refused, or another one was chosen.
    if (this.language !== value) return
    try {
      // Half of the answers would belong to questions in the old language.
      await service(AssessmentsService).resetAllRequestsInProgress()
    } catch (error) {
      console.warn('There was an error reseting the assessments requests.', error)
    }
    broadcast('event:userContextRefreshRequest')
    this.isLanguageUpdated = true
    this.stopConfirming()
    this.stopConfirming = this.later(CONFIRMATION, () => (this.isLanguageUpdated = false))
  }
}
