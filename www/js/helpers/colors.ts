/** From best to worst: a rating from 7 down to 1 has the colour at index 7 minus the rating. */
export const COLORS = ['#1bc88c', '#1ebba7', '#27a6d3', '#2f96f4', '#ff8d6e', '#ff7369', '#ff6669'] as const

/** The style classes that carry the colours of the same index. */
export const COLOR_NAMES = ['green', 'turquoise', 'cyan', 'blue', 'yellow', 'orange', 'red'] as const

/** From three or six hexadecimal digits, with or without a leading `#`. */
export function hexToRgb(color = '') {
  const digits = color.replace(/^#?(.)(.)(.)$/, '$1$1$2$2$3$3')
  const parts = /^#?([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(digits)
  if (!parts) return undefined
  const [r, g, b] = parts.slice(1).map((part) => parseInt(part, 16)) as [number, number, number]
  return { r, g, b }
}

/** From 0, the one, to 1, the other. */
export function blend(one: string, other: string, share: number) {
  const [from, to] = [hexToRgb(one)!, hexToRgb(other)!]
  const part = (name: 'r' | 'g' | 'b') => Math.round(from[name] + (to[name] - from[name]) * share)
  return `rgb(${part('r')} ${part('g')} ${part('b')})`
}

const tokens = new Map<string, string>()

/** A colour of tokens.css by its name, for what is drawn on a canvas. Asked for only once: it is slow to find out. */
export function token(name: string) {
  const known = tokens.get(name)
  if (known) return known
  const color = getComputedStyle(document.documentElement).getPropertyValue(`--${name}`)
  tokens.set(name, color)
  return color
}
