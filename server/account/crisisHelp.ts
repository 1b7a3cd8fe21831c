import type { Subsystem } from '../subsystem.ts'
import { memberText } from './memberTexts.ts'

/** Whom members can call when things get too much, in their language. */
export const crisisHelp: Subsystem = {
  context: ({ id }) => ({ connectionContext: { resourceContent: memberText(id, 'CRISIS_NUMBERS') } }),
}
