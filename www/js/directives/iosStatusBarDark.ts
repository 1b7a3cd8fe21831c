import { showWhiteScreen } from '../overlays/useStatusBar.ts'
import { lasting } from './lasting.ts'

/** Dark text in the phone's status bar while this page is in sight, if it is a white one. */
export const vIosStatusBarDark = lasting((page) => {
  let takeBack = () => {}
  // A screen that is left may stay on the page, out of sight.
  const observer = new IntersectionObserver((changes) => {
    takeBack()
    const isWhite = changes.at(-1)!.isIntersecting && page.matches('.surface, .mist')
    takeBack = isWhite ? showWhiteScreen() : () => {}
  })
  observer.observe(page)
  return () => {
    observer.disconnect()
    takeBack()
  }
})
