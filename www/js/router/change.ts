import type { Entry } from './entry.ts'

export type Direction = 'forward' | 'back'

export interface ChangeOptions {
  /** The way back leads to that state, past all that was opened since its latest visit. */
  over?: string
  /** The way back leads past the screen that is left. */
  replace?: boolean
  /** How the screens slide. `forward` also leads on to the previous screen, instead of back. */
  direction?: Direction
  animate?: boolean
  /** Other query values alone leave the screen standing, also where its state is not marked so. */
  keepScreen?: boolean
  /** For signing out: nothing refuses the change, and no ordinary one replaces it. */
  force?: boolean
}

/** Told before a change. */
export interface ScreenChangeStart {
  readonly target: Entry
  refuse(): void
}

/** Told after it. */
export interface ScreenChange {
  readonly target: Entry
  readonly left: Entry | undefined
}

/** The promise of a change that did not happen is rejected with this. */
export class ChangeRefused extends Error {}
