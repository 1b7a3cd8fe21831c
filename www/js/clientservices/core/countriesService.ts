import { Service, service } from '../../foundation/reactive.ts'
import { Http } from './http.ts'

export interface Country {
  /** Its English name. */
  country: string
  countryCode: string
}

export class CountriesService extends Service {
  private readonly http = service(Http)

  /** Also without a session. */
  getCountriesData() {
    return this.http.get<Country[]>('/location/country-data')
  }

  getCountryCode(country: string, countryList: Country[]) {
    return countryList.find((one) => one.country === country)?.countryCode
  }
}
