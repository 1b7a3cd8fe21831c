import { service } from '../../foundation/reactive.ts'
import { LanguagesService } from '../core/languagesService.ts'
import { AccountPreferences } from './preferences.ts'

/** The member's language and region, and the time zones to choose from. */
export abstract class AccountLocale extends AccountPreferences {
  private readonly languages = service(LanguagesService)
  readonly LOCALES = this.languages.locales
  readonly DEFAULT_LOCALE = 'en_us'

  locale?: string

  getLocale() {
    return this.locale
  }

  /** Both kinds of English share their texts. */
  getShortLocale() {
    return !this.locale || this.locale.startsWith('en') ? 'en' : this.locale
  }

  /** The key of server texts that come in every language: EN, FR, ES, PT and pt_BR. */
  getUpperCaseLocale() {
    const language = this.languages.getLanguagePref(this.getShortLocale())
    return language.includes('_') ? language : language.toUpperCase()
  }

  /** Switches texts, dates and the page to the locale that is nearest to the given one. */
  updateLocale(wanted: string) {
    this.locale = this.languages.getNearestLocale(wanted)
    this.languages.updateBodyLangClass(this.LOCALES, this.locale)
    return this.languages.updateLanguage(this.locale, this.getShortLocale())
  }

  /** Also saves it as the member's choice, and answers what became of that. */
  setLocale(wanted = this.DEFAULT_LOCALE) {
    void this.updateLocale(wanted)
    return this.setUserPreference(
      'preferred_locale',
      this.languages.getLanguagePref(this.languages.getNearestLocale(wanted)),
    )
  }

  /** The ids of the zones to choose from. Their table is loaded for the few screens that show it. */
  async getTimeZones() {
    return (await import('./timeZoneList.ts')).timeZoneIds
  }

  async getTimeZoneDisplay(id: string) {
    return (await this.getTimeZones()).includes(id) ? id.replaceAll('_', ' ') : undefined
  }
}
