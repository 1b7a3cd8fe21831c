/*
 * Pins the zone to New York and checks the whole text for a session in winter time, hence EST and
 * not EDT.
 */
import { expect, it } from 'vitest'
import { setDateZone } from '../../helpers/dates.ts'
import { getFormattedApptTime } from './appointmentTexts.ts'

it('tells when a session is, and for how long', () => {
  setDateZone('America/New_York')
  const startTime = Date.parse('2032-03-08T14:30:00-05:00')
  expect(getFormattedApptTime({ appointmentType: 'IN_PERSON', startTime, duration: 60 })).toBe(
    'Monday, 3/8 at 2:30PM EST (60m)',
  )
})
