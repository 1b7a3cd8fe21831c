const lost = new Set<HTMLLinkElement>()

/** The build asks only once for the style sheet of a piece: without a network it would stay away. */
export function followLostStyles() {
  const note = ({ target }: Event) => target instanceof HTMLLinkElement && lost.add(target)
  addEventListener('error', note, true)
}

export function renewLostStyles() {
  for (const link of lost) link.replaceWith(link.cloneNode())
  lost.clear()
}
