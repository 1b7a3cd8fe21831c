import type { TextKey } from '../../texts.ts'

/** Of goals and of steps, without the white space around them. */
export const LONGEST_TITLE = 512

export function goalTitleError(title: string, isRequired = false): TextKey | undefined {
  if (title.length > LONGEST_TITLE) return 'GOAL_TITLE_MAX_LENGTH_ERROR'
  return isRequired && !title ? 'GOAL_TITLE_REQUIRED_ERROR' : undefined
}
