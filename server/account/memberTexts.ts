import { readFileSync } from 'node:fs'
import { row } from '../ground/database.ts'

const texts = new Map<string, Record<string, string>>()

/** By the name of its file of texts. */
export function memberLanguage(memberId: number) {
  const locale = row<{ value: string }>`SELECT value FROM preferences
    WHERE memberId = ${memberId} AND preference = 'preferred_locale'`?.value
  return /^(es|fr|pt_BR|pt)$/.exec(locale ?? '')?.[0] ?? 'en'
}

/** A text of the app in the member's language, for what the app shows as the server sends it. */
export function memberText(memberId: number, key: string) {
  return textIn(memberLanguage(memberId), key) ?? key
}

export function textIn(language: string, key: string) {
  if (!texts.has(language)) {
    const file = new URL(`../../www/i18n/${language}.json`, import.meta.url)
    texts.set(language, JSON.parse(readFileSync(file, 'utf8')) as Record<string, string>)
  }
  return texts.get(language)![key]
}
