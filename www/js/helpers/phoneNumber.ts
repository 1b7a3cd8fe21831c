// Heavy: import this file only from screens that load later.
import { isValidPhoneNumber as isValid, type CountryCode } from 'libphonenumber-js'

/** Without a region the number must carry its country code. */
export function isValidPhoneNumber(number: string, region?: CountryCode) {
  return isValid(number, region)
}
