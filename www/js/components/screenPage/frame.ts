import type { InjectionKey } from 'vue'

/** What a page needs of the frame around it. */
export interface Frame {
  /** One step back, or what the screen put in its place. */
  goBack(): void
  goTo(stateName: string): void
  isTabRoot(stateName: string): boolean
  showsTabBarOn(stateName: string): boolean
}

export const frameKey: InjectionKey<Frame> = Symbol('frame')
