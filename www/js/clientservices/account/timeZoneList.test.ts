import { expect, it } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { LocaleService } from './localeService.ts'
import { timeZoneIds } from './timeZoneList.ts'

it('names every zone of the list, also by what browsers call it', async () => {
  const toBrowserName = (timeZone: string) =>
    new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone
  const names = [...timeZoneIds.map(toBrowserName), 'Europe/Kyiv', 'Asia/Yangon', 'America/Nuuk']
  const locale = service(LocaleService)
  const shown = await Promise.all(names.map((name) => locale.getTimeZoneDisplay(name)))
  expect(names.filter((_, index) => !shown[index])).toEqual([])
  expect(await locale.getTimeZoneDisplay('Asia/Saigon')).toBe('Asia/Ho Chi Minh')
  expect(await locale.getTimeZoneDisplay('Mars/Olympus')).toBeUndefined()
})
