import type { HomeAddress } from '../../clientservices/therapy/therapistSearchService.ts'
import { dateProblem } from '../../helpers/validation.ts'
import type { TextKey } from '../../texts.ts'

/** As the fields show it. */
export interface OrganizationData extends HomeAddress {
  /** The search text, or the name of the plan that was picked. */
  insurance: string
  memberId: string
  groupId: string
  firstName: string
  lastName: string
  /** "MM/DD/YYYY" */
  dateOfBirth: string | undefined
  /** The key of a `GenderOption`. */
  gender: string
  phone: string
}

export type InsuranceField = Exclude<keyof OrganizationData, 'insurance'>

interface Rule {
  missing?: TextKey
  /** In letters. */
  longest?: number
  pattern?: RegExp
  /** What is said when the pattern does not fit. */
  wrong?: TextKey
}

export const PHONE_MASK = '###-###-####'
export const ZIP_MASK = '#####'

const CARD_NUMBER = { longest: 50, pattern: /^[a-z\d-]+$/i }

const RULES: Record<Exclude<InsuranceField, 'dateOfBirth'>, Rule> = {
  memberId: {
    ...CARD_NUMBER,
    missing: 'INSURANCE_ERROR_MEMBER_ID',
    wrong: 'INSURANCE_ERROR_MEMBER_ID_FORMAT',
  },
  groupId: {
    ...CARD_NUMBER,
    missing: 'INSURANCE_ERROR_GROUP_ID',
    wrong: 'INSURANCE_ERROR_GROUP_ID_FORMAT',
  },
  firstName: { longest: 128 },
  lastName: { longest: 128 },
  gender: {},
  phone: { pattern: /^\d{3}-\d{3}-\d{4}$/, wrong: 'PHONE_REQUIRED_ERROR' },
  address: { longest: 255 },
  city: { longest: 255 },
  state: {},
  postalCode: { pattern: /^\d{5}/, wrong: 'INSURANCE_ERROR_ZIP_CODE_PATTERN' },
}

export const FIELDS = [...Object.keys(RULES), 'dateOfBirth'] as InsuranceField[]

export const BIRTH_DATE_ERRORS = {
  required: 'INSURANCE_ERROR_BIRTH_DATE',
  mask: 'INSURANCE_ERROR_BIRTH_DATE_FORMAT',
  validDate: 'INVALID_DATE_ERROR',
  maxDate: 'INSURANCE_ERROR_BIRTH_DATE_AGE_REQUIREMENT',
} as const satisfies Record<string, TextKey>

/** What is wrong with an entry, and the longest that it may be. */
export function insuranceFieldError(
  field: InsuranceField,
  text: string,
  maxValidDate: Date,
): { key: TextKey; max?: number } | undefined {
  if (field === 'dateOfBirth') {
    const problem = dateProblem(text, { isRequired: true, maxValidDate })
    return problem && { key: BIRTH_DATE_ERRORS[problem] }
  }
  const { missing = 'INSURANCE_ERROR_REQUIRED_FIELD', longest = Infinity, pattern, wrong } = RULES[field]
  if (!text) return { key: missing }
  if (text.length > longest) return { key: 'INSURANCE_ERROR_MAXIMUM_CHARACTERS', max: longest }
  return pattern?.test(text) === false ? { key: wrong! } : undefined
}
