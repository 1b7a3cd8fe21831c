import { shallowReactive } from 'vue'
import type english from '../i18n/en.json'

export type TextKey = keyof typeof english
export type Texts = Record<string, string>

const current = shallowReactive<{ texts: Texts }>({ texts: {} })

/** The texts of the language in force. Every screen that shows one is drawn again. */
export function setTexts(texts: Texts) {
  current.texts = texts
}

/** For keys that are built from data or named by the server. */
export function hasText(key: string): key is TextKey {
  return Object.hasOwn(current.texts, key)
}

/** The text of a key, with `{name}` replaced by the value of that name. */
export function t(key: TextKey, values: Record<string, string | number> = {}): string {
  const text = current.texts[key] ?? key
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
