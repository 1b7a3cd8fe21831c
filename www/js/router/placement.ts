import type { InjectionKey } from 'vue'
import type { ScreenState } from '../foundation/screenCtrl.ts'
import type { Stage } from './stage.ts'

/** The screens that the views of the page draw. */
export const stageKey: InjectionKey<Stage> = Symbol('stage')

/** The state that the screen around a component was opened for. */
export const screenStateKey: InjectionKey<ScreenState> = Symbol('screen state')
