import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** Stands in for a screen that cannot be shown. */
export class PlaceholderCtrl extends ScreenCtrl {
  readonly title = this.state.name
}
