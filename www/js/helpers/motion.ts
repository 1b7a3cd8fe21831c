import { nextTick } from 'vue'

export function isElementOnScreen(element: Element) {
  return element.getBoundingClientRect().bottom <= window.innerHeight
}

/** The entries of the lists that match the selector come in one after the other. */
export async function animateList(selector: string) {
  await nextTick()
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return
  for (const list of document.querySelectorAll(selector)) {
    for (const [index, entry] of [...list.children].entries()) {
      entry.animate([{ opacity: 0, transform: 'translateY(50px)' }, {}], {
        duration: 400,
        delay: 300 + index * 100,
        easing: 'ease-out',
        fill: 'backwards',
      })
    }
  }
}
