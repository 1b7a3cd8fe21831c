import { wantDarkStatusBar } from '../overlays/darkStatusBar.ts'
import { lasting } from './lasting.ts'

/** For light screens: dark text in the phone's status bar while the element is in sight. */
export const vIosStatusBarDark = lasting((element) => {
  let takeBack = () => {}
  // A screen that is left may stay on the page, out of sight.
  const observer = new IntersectionObserver((changes) => {
    takeBack()
    takeBack = changes.at(-1)!.isIntersecting ? wantDarkStatusBar() : () => {}
  })
  observer.observe(element)
  return () => {
    observer.disconnect()
    takeBack()
  }
})
