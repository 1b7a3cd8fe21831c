import { onMounted, onUnmounted } from 'vue'
import { focusPage } from '../helpers/focus.ts'

/** The parts of the kit hand the focus on themselves, after their motion. */
const PATIENCE = 500

/**
 * What has the focus may be deleted, hidden or disabled. Browsers then start again at the top of the document;
 * here the page's heading takes the focus.
 */
export function useFocusKeeper() {
  let holder: HTMLElement | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  function waitAndSee() {
    clearTimeout(timer)
    timer = setTimeout(() => {
      if (document.activeElement === document.body && holder && !canHoldFocus(holder)) focusPage()
    }, PATIENCE)
  }
  // Not every web view tells of a lost focus, but all tell of what goes out of sight.
  const sight = new IntersectionObserver(waitAndSee)
  const state = new MutationObserver(waitAndSee)

  function follow({ target }: FocusEvent) {
    holder = target as HTMLElement
    sight.disconnect()
    sight.observe(holder)
    state.disconnect()
    state.observe(holder, { attributeFilter: ['disabled'] })
  }

  onMounted(() => document.addEventListener('focusin', follow))
  onUnmounted(() => {
    document.removeEventListener('focusin', follow)
    sight.disconnect()
    state.disconnect()
    clearTimeout(timer)
  })
}

function canHoldFocus(element: HTMLElement) {
  const isShown = element.getClientRects().length > 0
  return isShown && !element.matches(':disabled') && !element.closest('[inert]')
}
