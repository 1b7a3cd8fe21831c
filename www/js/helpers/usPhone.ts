import { Mask } from 'maska'

export const US_PHONE = '(###) ###-####'

/** As its field shows it. Accounts may know it with the country code; a number from elsewhere stays away. */
export function shownUsPhone(phone?: string | null, mask = US_PHONE) {
  const digits = (phone ?? '').replace(/\D/g, '').replace(/^1(?=\d{10}$)/, '')
  return digits.length === 10 ? new Mask({ mask }).masked(digits) : ''
}
