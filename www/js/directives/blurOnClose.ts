import { on } from '../foundation/events.ts'
import { lasting } from './lasting.ts'

/** The field is left when the soft keyboard goes down. */
export const vBlurOnClose = lasting((field) => on('keyboard:keyboardDidHide', () => field.blur()))
