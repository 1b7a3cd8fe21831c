/** False where the element is gone, disabled, hidden or out of reach. */
export function takeFocus(element: Element | null | undefined) {
  if (!(element instanceof HTMLElement) || element === document.body) return false
  element.focus({ preventScroll: true })
  return document.activeElement === element
}

/** Keyboards and screen readers go on from the heading of a screen or dialog. */
export function focusHeadingOf(place: Element | null | undefined) {
  // An introduction may have no title but those of its pages.
  const starts = ['[data-starts-here]', 'h1', 'h2'].map((kind) => place?.querySelector<HTMLElement>(kind))
  const heading = starts.find(Boolean)
  if (heading && heading.tabIndex < 0) heading.tabIndex = -1
  return takeFocus(heading)
}

/** For when the focus has nowhere to return to: it goes to what lies on top. */
export function focusPage() {
  const places = document.querySelectorAll('.screen.shown, .overlay [aria-modal]')
  const top = [...places].filter((place) => !place.closest('[inert]')).at(-1)
  return focusHeadingOf(top) || takeFocus(top)
}
