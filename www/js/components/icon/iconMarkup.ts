import { icons, type IconName } from './icons.ts'

/** The icon inside a text that is shown as markup, such as "Tap (icon) to explore". */
export function iconMarkup(name: IconName) {
  const look = 'width="1.25em" height="1.25em" fill="none" stroke="currentColor" stroke-width="1.75"'
  const shapes = icons[name].map(([tag, attributes]) => {
    const written = Object.entries(attributes).map(([key, value]) => `${key}="${value}"`)
    return `<${tag} ${written.join(' ')}></${tag}>`
  })
  return `<svg viewBox="0 0 24 24" aria-hidden="true" ${look}>${shapes.join('')}</svg>`
}
