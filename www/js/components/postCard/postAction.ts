import type { IconName } from '../icon/icons.ts'

/** A button below a post. */
export interface PostAction {
  /** Where several look alike, this tells them apart. */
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
