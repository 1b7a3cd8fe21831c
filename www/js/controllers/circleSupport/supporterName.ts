import type { TextKey } from '../../texts.ts'

const LONGEST_NAME = 30

/** What is wrong with a name. Only that of the first person in the wizard has to be there. */
export function nameError(name: string, isRequired = true): TextKey | undefined {
  if (name.length > LONGEST_NAME) return 'SUPPORTER_NAME_MAX_LENGTH_ERROR'
  return isRequired && !name ? 'SUPPORTER_NAME_REQUIRED_ERROR' : undefined
}

/** A screen that asks for one name. */
export interface NameScreen {
  readonly title: TextKey
  readonly submitText: TextKey
  name: string
  readonly canSubmit: boolean
  submit(): unknown
}
