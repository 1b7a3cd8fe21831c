/*
 * Holds the translation files against the English one, and `t` against the plural rules of three
 * languages. The files are read twice: parsed, for keys, placeholders and forms, and as raw
 * source, since parsing hides a key that stands there twice. `setTexts` changes state shared by
 * the module, so each expectation depends on the call before it.
 */
import { expect, it } from 'vitest'
import { atTime } from './helpers/filters.ts'
import { setTexts, t, type Texts } from './texts.ts'

const files = import.meta.glob<Texts>('../i18n/*.json', { eager: true, import: 'default' })

it('has every text in all five languages, with the same placeholders', () => {
  // Sorted and without repeats: a translation may move a placeholder or use it twice, but not drop
  // or add one.
  const placeholders = (text: string) => [...new Set(text.match(/\{\w+\}|XXX[A-Z]*|YYY/g))].sort()
  const english = files['../i18n/en.json']!
  expect(Object.keys(files)).toHaveLength(5)
  for (const [file, texts] of Object.entries(files)) {
    // Lists are compared, so the order of the keys counts too.
    expect(Object.keys(texts), file).toEqual(Object.keys(english))
    for (const [key, text] of Object.entries(texts)) {
      expect(text.trim(), `${file} ${key}`).not.toBe('')
      // As printed: ’ and not '.
      expect(text, `${file} ${key}`).not.toMatch(/\p{L}'\p{L}/u)
      expect(placeholders(text), `${file} ${key}`).toEqual(placeholders(english[key]!))
      // One and more, wherever English has them. A time of day may have two forms where English has one.
      expect(text.split('|').length, `${file} ${key}`).toBeGreaterThanOrEqual(english[key]!.split('|').length)
    }
  }
})

it('tells one from more as each language does', () => {
  const minutes = (count: number) => `${count} ${t('MINUTES', { count })}`
  setTexts(files['../i18n/en.json']!, 'en')
  expect([0, 1, 2].map(minutes)).toEqual(['0 minutes', '1 minute', '2 minutes'])
  setTexts(files['../i18n/fr.json']!, 'fr')
  // In French 0 and 1.5 still take the form for one; without a count, `t` takes the last form.
  expect([0, 1, 1.5, 2].map(minutes)).toEqual(['0 minute', '1 minute', '1.5 minute', '2 minutes'])
  expect(t('MINUTES')).toBe('minutes')
  setTexts(files['../i18n/pt.json']!, 'pt-PT')
  expect([0, 1, 2].map(minutes)).toEqual(['0 minutos', '1 minuto', '2 minutos'])
  expect(['12:59 PM', '1:12 PM'].map((time) => t('AT_DESCRIBING_TIME', atTime(time)))).toEqual(['às', 'à'])
})

it('has no key twice: the later text would win, in whichever feature', () => {
  const sources = import.meta.glob<string>('../i18n/*.json', {
    eager: true,
    import: 'default',
    query: '?raw',
  })
  for (const [file, source] of Object.entries(sources)) {
    // Finds only keys indented by exactly two spaces. The count below keeps a file laid out
    // otherwise from passing with nothing found.
    const keys = [...source.matchAll(/^ {2}"(\w+)"/gm)].map(([, key]) => key)
    expect(keys.length, file).toBeGreaterThan(0)
    expect(
      keys.filter((key, index) => keys.indexOf(key) < index),
      file,
    ).toEqual([])
  }
})
