import type { Component } from 'vue'
import type { IconName } from '../components/icon/icons.ts'

/** What the overlay host draws, in plain data: services know no component. */
export type OverlayView = ModalView | PopupView | SheetView | LoadingView

export interface ModalView {
  readonly kind: 'modal'
  readonly template: Component
  readonly vm: object
  readonly isBox: boolean
  readonly isStill: boolean
  readonly isOnPicture: boolean
  readonly tapOutside?: () => void
}

export interface PopupView {
  readonly kind: 'popup'
  readonly title?: string
  /** Markup, or a template that works on `vm`. */
  readonly content?: string | Component
  readonly vm?: object
  readonly cssClass?: string
  readonly buttons: readonly PopupButtonView[]
}

/** `button-default` has no weight of its own: two of them look alike. Red is for what deletes. */
export type PopupButtonType = 'button-default' | 'button-cancel' | 'button-danger'

export interface PopupButtonView {
  readonly text: string
  /** Without one it is the action. */
  readonly type?: PopupButtonType
  tap(event: Event): void
}

export interface SheetView {
  readonly kind: 'sheet'
  readonly title: string
  /** Dark, for who lies in bed. */
  readonly isNight?: boolean
  readonly choices: readonly SheetChoice[]
  readonly cancelText: string
  choose(index: number): void
  cancel(): void
  tapOutside(): void
}

/** The text stands beside its icon as it is: a member's own words are never markup. */
export interface SheetChoice {
  readonly text: string
  readonly icon?: IconName
  readonly className?: string
  /** Shown in red. Its text names what is deleted. */
  readonly isDeletion?: boolean
}

export interface LoadingView {
  readonly kind: 'loading'
  readonly text?: string
}
