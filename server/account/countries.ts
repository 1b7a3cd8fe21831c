/*
 * Serves countries with their English names, sorted by name, whether or not the caller is signed
 * in. The list is built once on loading and shared by all requests.
 */
import type { FastifyInstance } from 'fastify'
import { getCountries } from 'libphonenumber-js'
import type { Subsystem } from '../subsystem.ts'
import { open } from './sessions.ts'

const names = new Intl.DisplayNames('en', { type: 'region' })
const countries = getCountries()
  .map((countryCode) => ({ country: names.of(countryCode)!, countryCode }))
  .sort((one, other) => one.country.localeCompare(other.country))

export const countryList: Subsystem = {
  routes(app: FastifyInstance) {
    app.get('/location/country-data', open, async () => countries)
  },
}
