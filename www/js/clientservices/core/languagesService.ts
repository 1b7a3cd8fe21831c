import en from '../../../i18n/en.json?url&no-inline'
import es from '../../../i18n/es.json?url&no-inline'
import fr from '../../../i18n/fr.json?url&no-inline'
import pt from '../../../i18n/pt.json?url&no-inline'
import pt_BR from '../../../i18n/pt_BR.json?url&no-inline'
import { reportCaught } from '../../foundation/errors.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { loadDateLanguage, setDateLanguage } from '../../helpers/dates.ts'
import { locale } from '../../platform/locale.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { setTexts, type Texts } from '../../texts.ts'
import { Http } from './http.ts'

export interface Language {
  /** The locale code. */
  value: string
  /** The language's name in that language. */
  display: string
  locale?: string
  /** Where several locales fit a device's language, the lowest wins: "pt" before "pt_br". */
  ordinate: number
}

/** In the order of the language screen. */
const LANGUAGES_CONFIG: readonly Language[] = [
  { value: 'en_us', display: 'English', locale: 'US', ordinate: 1 },
  { value: 'en_gb', display: 'English', locale: 'GB', ordinate: 2 },
  { value: 'fr', display: 'Français', ordinate: 3 },
  { value: 'es', display: 'Español', ordinate: 4 },
  { value: 'pt_br', display: 'Português', locale: 'Brasil', ordinate: 6 },
  { value: 'pt', display: 'Português', locale: 'Portugal', ordinate: 5 },
]

/** By priority: the first that fits a device's language wins. */
const LOCALES = [...LANGUAGES_CONFIG]
  .sort((one, other) => one.ordinate - other.ordinate)
  .map(({ value }) => value)

const files: Record<string, string> = { en, es, fr, pt, pt_BR }

/** European Portuguese says so by name: plain “pt” counts as Brazil does, where zero is one. */
const languageTag = (language: string) => (language === 'pt' ? 'pt-PT' : language.replace('_', '-'))

/** French has narrow spaces before ? ! : ; and inside its quotes. No line breaks there. */
function withNarrowSpaces(texts: Texts): Texts {
  const narrow = (text: string) => text.replace(/ ([?!:;»]|$)/g, '\u202f$1').replaceAll('« ', '«\u202f')
  return Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, narrow(text)]))
}

/** The languages of the app, and the one in force. */
export class LanguagesService extends Service {
  private readonly http = service(Http)
  readonly locales = LOCALES
  /** The one in force, or on its way. */
  locale?: string
  private switching?: Promise<void>
  /** Named like its file, such as `pt_BR`. */
  textsInForce?: string

  getLanguagesConfig(): Language[] {
    return LANGUAGES_CONFIG.map((language) => ({ ...language }))
  }

  /** `pt_br` becomes `pt_BR`, the name of its file. */
  getLanguagePref(locale: string) {
    const [language, region] = locale.split('_')
    return language && region !== undefined ? `${language}_${region.toUpperCase()}` : locale
  }

  getLanguageClass(locale: string) {
    return locale.split('_')[0] || locale
  }

  getLanguageClasses(locales: string[]) {
    return [...new Set(locales.map((locale) => this.getLanguageClass(locale)))]
  }

  /** Styles that belong to one language hang on a class of the page. */
  updateBodyLangClass(locales: string[], locale: string) {
    const language = this.getLanguageClass(locale)
    document.body.classList.remove(...this.getLanguageClasses(locales))
    document.body.classList.add(language)
    document.documentElement.lang = language
  }

  /** The app's locale for a tag of a device, such as "pt-BR" or "es-MX", or for a saved preference. */
  getNearestLocale(wanted: string) {
    const [language = '', region] = wanted.toLowerCase().split(/[-_]/)
    const startingWith = (code: string) => LOCALES.find((value) => value.startsWith(code))
    const withRegion = region ? startingWith(`${language}_${region}`) : undefined
    return withRegion ?? startingWith(language) ?? 'en_us'
  }

  /** Before the first screen: the language of the last run or of the device, so that nobody sees another. */
  async start() {
    const wanted = plainStore.get('lastLocale') ?? (await locale.language()) ?? ''
    const nearest = this.getNearestLocale(wanted)
    if (!this.locale) await this.updateLanguage(nearest, nearest.startsWith('en') ? 'en' : nearest)
    // Meanwhile the member's own choice may have been read.
    await this.switching
    // Any text is better than none.
    if (!this.textsInForce) await this.updateLanguage('en_us', 'en')
    if (!this.textsInForce) throw new Error('There are no texts')
  }

  /** Dates follow the locale, texts the short locale: both kinds of English share one file. */
  updateLanguage(fullLocale: string, shortLocale: string) {
    if (fullLocale !== this.locale || !this.switching) {
      this.locale = fullLocale
      this.switching = this.switchTo(fullLocale, shortLocale)
    }
    return this.switching
  }

  private async switchTo(fullLocale: string, shortLocale: string) {
    console.info(`Setting translation: ${shortLocale}`)
    const language = this.getLanguagePref(shortLocale)
    try {
      const [texts, dateLanguage] = await Promise.all([
        language === this.textsInForce ? undefined : this.loadTexts(language),
        loadDateLanguage(fullLocale.toLowerCase().replace('_', '-')),
      ])
      // While the files were loading, another language may have been chosen.
      if (fullLocale !== this.locale) return
      if (texts) setTexts(texts, languageTag(language))
      this.updateBodyLangClass(this.locales, fullLocale)
      setDateLanguage(dateLanguage)
      this.textsInForce = language
      plainStore.set('lastLocale', fullLocale)
    } catch (error) {
      reportCaught(error, `The texts of ${shortLocale} cannot be loaded`)
      // The next call tries again.
      if (fullLocale === this.locale) this.switching = undefined
    }
  }

  private async loadTexts(language: string) {
    // In whole: `npm start` serves the files by their paths, and a path alone is one of the server.
    const address = new URL(files[language]!, document.baseURI).href
    // Older phones do not say what kind of file they read from the app.
    const { data } = await this.http.get<Texts>(address, { responseType: 'json' })
    return language === 'fr' ? withNarrowSpaces(data) : data
  }
}
