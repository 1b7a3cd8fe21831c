import type { InjectionKey } from 'vue'
import type { Entry } from './entry.ts'
import type { Stage } from './stage.ts'

/** The screens that the views of the page draw. */
export const stageKey: InjectionKey<Stage> = Symbol('stage')

/** The visit that the screen around a component belongs to. */
export const entryKey: InjectionKey<Entry> = Symbol('entry')
