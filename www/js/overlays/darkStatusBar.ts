import { statusBar } from '../platform/statusBar.ts'

let wishes = 0

/** The status bar keeps dark text, for the light page below it, until everybody has taken the wish back. */
export function wantDarkStatusBar() {
  if (++wishes === 1) statusBar.setDarkText(true)
  let isWanted = true
  return () => {
    if (isWanted && --wishes === 0) statusBar.setDarkText(false)
    isWanted = false
  }
}
