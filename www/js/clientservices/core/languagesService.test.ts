// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import { broadcast } from '../../foundation/events.ts'
import { setErrorHandler } from '../../foundation/errors.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { formatDate } from '../../helpers/dates.ts'
import { locale } from '../../platform/locale.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { t } from '../../texts.ts'
import { LocaleService } from '../account/localeService.ts'
import { LanguagesService } from './languagesService.ts'

const answers: Record<string, () => Promise<Response>> = {}
/** Without a JSON type, as older phones read it. */
const textsOf = (language: string) => new Response(JSON.stringify({ OK_GOT_IT: language }))

beforeEach(() => {
  forgetServices()
  vi.stubGlobal('fetch', (url: string) => {
    const language = /(\w+)\.json/.exec(url)![1]!
    return answers[language]?.() ?? Promise.resolve(textsOf(language))
  })
})

it('starts in the language of the device, and from then on in the last one chosen', async () => {
  locale.language = async () => 'pt-BR'
  await service(LanguagesService).start()
  expect([t('OK_GOT_IT'), formatDate('2024-03-05', 'MMMM')]).toEqual(['pt_BR', 'março'])
  forgetServices()
  await service(LanguagesService).updateLanguage('en_gb', 'en')
  forgetServices()
  await service(LanguagesService).start()
  expect([t('OK_GOT_IT'), formatDate('2024-03-05', 'L')]).toEqual(['en', '5/3'])
})

it('starts in the language of the device also where the network is heard of first', async () => {
  plainStore.clear()
  service(LocaleService)
  locale.language = async () => {
    broadcast('event:online')
    return 'fr-CA'
  }
  await service(LanguagesService).start()
  expect(t('OK_GOT_IT')).toBe('fr')
})

it('starts in the member’s own language when that is read after the one of the last run', async () => {
  plainStore.set('lastLocale', 'en_us')
  const starting = service(LanguagesService).start()
  answers.fr = () => new Promise((resolve) => setTimeout(() => resolve(textsOf('fr')), 10))
  void service(LanguagesService).updateLanguage('fr', 'fr')
  await starting
  expect(t('OK_GOT_IT')).toBe('fr')
  delete answers.fr
})

it('starts in English when the texts of the language cannot be loaded', async () => {
  plainStore.set('lastLocale', 'fr')
  answers.fr = () => Promise.resolve(new Response('<!doctype html>'))
  await service(LanguagesService).start()
  expect(t('OK_GOT_IT')).toBe('en')
  delete answers.fr
})

it('keeps the language in force when another cannot be loaded or comes too late', async () => {
  const languages = service(LanguagesService)
  const failures = vi.fn()
  setErrorHandler(failures)
  await languages.updateLanguage('fr', 'fr')

  answers.es = () => Promise.reject(new TypeError('no network'))
  await languages.updateLanguage('es', 'es')
  expect(failures).toHaveBeenCalledOnce()
  expect(document.documentElement.lang).toBe('fr')

  answers.pt = () => new Promise((resolve) => setTimeout(() => resolve(textsOf('pt')), 10))
  const switching = languages.updateLanguage('pt', 'pt')
  await languages.updateLanguage('fr', 'fr')
  await switching
  expect([t('OK_GOT_IT'), formatDate('2024-03-05', 'MMMM')]).toEqual(['fr', 'mars'])
})

it('marks the page with one language', () => {
  const languages = service(LanguagesService)
  const locales = languages.getLanguagesConfig().map(({ value }) => value)
  languages.updateBodyLangClass(locales, 'fr')
  languages.updateBodyLangClass(locales, 'pt_br')
  expect([document.body.className, document.documentElement.lang]).toEqual(['pt', 'pt'])
})
