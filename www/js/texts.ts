import { shallowReactive } from 'vue'
import type english from '../i18n/en.json'

export type TextKey = keyof typeof english
export type Texts = Record<string, string>

const current = shallowReactive<{ texts: Texts }>({ texts: {} })
let plurals: { language: string; rules?: Intl.PluralRules } = { language: 'en' }

/** The texts of the language in force. Every screen that shows one is drawn again. */
export function setTexts(texts: Texts, language = 'en') {
  current.texts = texts
  plurals = { language }
}

/** For keys that are built from data or named by the server. */
export function hasText(key: string): key is TextKey {
  return Object.hasOwn(current.texts, key)
}

/** Of `day|days` the one that goes with the number. */
function formFor(count: string | number | undefined, text: string) {
  const forms = text.split('|')
  if (forms.length === 1 || count === undefined) return forms.at(-1)!
  // Not before: the first object of `Intl` takes a slow phone a tenth of a second.
  plurals.rules ??= new Intl.PluralRules(plurals.language)
  return forms.at(plurals.rules.select(Number(count)) === 'one' ? 0 : -1)!
}

/**
 * The text of a key, with `{name}` replaced by the value of that name. A text such as `day|days` has a form for one
 * and another for more: the value `count` decides between them.
 */
export function t(key: TextKey, values: Record<string, string | number> = {}): string {
  const text = formFor(values.count, current.texts[key] ?? key)
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) => String(values[name] ?? placeholder))
}

/** The text of a key that comes from data, or the other one when there is none. */
export const textOr = (key: string, other: string) => (hasText(key) ? t(key) : other)

/** For what comes from the server as a key or in words. */
export const keyOrText = (text = '') => textOr(text, text)

declare module 'vue' {
  interface ComponentCustomProperties {
    $t: typeof t
  }
}
