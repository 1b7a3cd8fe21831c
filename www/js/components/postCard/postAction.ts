import type { IconName } from '../icon/icons.ts'

/** A button below a post. */
export interface PostAction {
  /** What a tap asks for. It may change with the tap, as "like" does. */
  type: string
  icon: IconName
  /** For screen readers: what it does, and the number that it shows. */
  label: string
  /** Beside the icon: a number, or a word. */
  text?: string | number | undefined
  /** The member has liked or saved it. */
  isOn?: boolean
  /** Keeps its word where there is little room. */
  isMain?: boolean
}
