import { afterAll, expect, it, vi } from 'vitest'
import { openApp } from '../../../server/testing/openApp.ts'
import { startTestServer } from '../../../server/testing/testServer.ts'
import { LocaleService } from '../clientservices/account/localeService.ts'
import { PreferencesService } from '../clientservices/account/preferencesService.ts'
import { SleepRoutineService } from '../clientservices/sleepRoutine/sleepRoutineService.ts'
import { service } from '../foundation/reactive.ts'
import { locale } from '../platform/locale.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../testing/runningApp.ts'
import { checkLocalePreference } from './checkLocalePreference.ts'

it.each([
  ['keeps the language that a member has chosen, though the server tells of it late', 'fr', 'fr'],
  ['makes the language of the phone that of a member who has chosen none', undefined, 'pt_BR'],
])('%s', async (_, chosen, inTheEnd) => {
  newPhone()
  await startApp()
  await switchNetwork(false)
  vi.spyOn(service(LocaleService), 'updateLocale').mockResolvedValue(undefined)
  locale.language = async () => 'pt-BR'

  // The member is known a little earlier than their preferences.
  const isComplete = signIn({}, chosen ? [{ preference: 'preferred_locale', value: chosen }] : [])
  await checkLocalePreference()
  await isComplete
  await checkLocalePreference()
  expect(service(PreferencesService).getUserPreference('preferred_locale')).toBe(inTheEnd)
})

it('brings what the server writes in the language of the phone, once the server knows it', async () => {
  const server = await startTestServer()
  afterAll(server.close)
  await openApp(server, await server.newMember())
  vi.spyOn(service(LocaleService), 'updateLocale').mockResolvedValue(undefined)
  const firstStep = () => service(SleepRoutineService).getCategories()[0]?.description
  expect(firstStep()).toBe('My room')
  locale.language = async () => 'fr-FR'
  await checkLocalePreference()
  await vi.waitUntil(() => firstStep() === 'Ma chambre')
})
