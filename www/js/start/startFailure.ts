import { reportCaught } from '../foundation/errors.ts'
import { appWindow } from '../platform/appWindow.ts'
import { splashScreen } from '../platform/splashScreen.ts'

/** `index.html` has the words for it: here there may be none. */
export function showStartFailure(error: unknown) {
  reportCaught(error, 'The app did not start')
  document.querySelector('.no-start')?.classList.add('has-failed')
  splashScreen.hide()
  addEventListener('online', () => appWindow.reload())
}
