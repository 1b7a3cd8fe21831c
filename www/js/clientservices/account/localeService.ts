import { on } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { setDateZone } from '../../helpers/dates.ts'
import { locale as device } from '../../platform/locale.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { LanguagesService } from '../core/languagesService.ts'
import { PreferencesService } from './preferencesService.ts'

/** The member's language and region, and the time zones to choose from. */
export class LocaleService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly languages = service(LanguagesService)
  private readonly preferences = service(PreferencesService)
  readonly LOCALES = this.languages.locales
  readonly DEFAULT_LOCALE = 'en_us'

  constructor() {
    super()
    // A browser could not load the texts of a language that was chosen without a network.
    on('event:online', () => {
      const locale = this.getLocale()
      // At the start, the network may be heard of before the phone has told its language.
      if (locale) void this.updateLocale(locale)
    })
  }

  getLocale() {
    return this.languages.locale
  }

  /** Both kinds of English share their texts. */
  getShortLocale() {
    const locale = this.getLocale()
    return !locale || locale.startsWith('en') ? 'en' : locale
  }

  /** The key of server texts that come in every language: EN, FR, ES, PT and pt_BR. */
  getUpperCaseLocale() {
    const language = this.languages.getLanguagePref(this.getShortLocale())
    return language.includes('_') ? language : language.toUpperCase()
  }

  /** Switches texts, dates and the page to the locale that is nearest to the given one. */
  updateLocale(wanted: string) {
    const locale = this.languages.getNearestLocale(wanted)
    return this.languages.updateLanguage(locale, locale.startsWith('en') ? 'en' : locale)
  }

  /** Also saves it as the member's choice, and answers what became of that. */
  setLocale(wanted = this.DEFAULT_LOCALE) {
    void this.updateLocale(wanted)
    return this.preferences.setUserPreference(
      'preferred_locale',
      this.languages.getLanguagePref(this.languages.getNearestLocale(wanted)),
    )
  }

  /** What the member has chosen, whenever that may have changed. */
  applyPreferences() {
    this.setupAccountTimezone(this.getUserTimeZone())
    const chosen = this.preferences.getUserPreference('preferred_locale')
    if (chosen && this.languages.getNearestLocale(chosen) !== this.getLocale()) void this.updateLocale(chosen)
  }

  /** The zone that the member chose, or else the device's. */
  getUserTimeZone() {
    return this.preferences.getUserPreference('preferred_timezone') ?? device.timeZone()
  }

  /** For the dates on the screen and for every request. */
  setupAccountTimezone(zone: string) {
    this.authHttp.setActiveTimezone(zone)
    setDateZone(zone)
  }

  /** The ids of the zones to choose from. Their table is loaded for the few screens that show it. */
  async getTimeZones() {
    return (await import('./timeZoneList.ts')).timeZoneIds
  }

  /** The device may have another name for it than the table. */
  async getListedZone(id: string) {
    return (await import('./timeZoneList.ts')).listedZone(id)
  }

  async getTimeZoneDisplay(id: string) {
    const zone = await this.getListedZone(id)
    return (await this.getTimeZones()).includes(zone) ? zone.replaceAll('_', ' ') : undefined
  }
}
