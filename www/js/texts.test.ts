import { expect, it } from 'vitest'
import { setTexts, t, type Texts } from './texts.ts'

const files = import.meta.glob<Texts>('../i18n/*.json', { eager: true, import: 'default' })

it('has every text in all five languages, with the same placeholders', () => {
  const placeholders = (text: string) => (text.match(/\{\w+\}|XXX[A-Z]*|YYY/g) ?? []).sort()
  const english = files['../i18n/en.json']!
  expect(Object.keys(files)).toHaveLength(5)
  for (const [file, texts] of Object.entries(files)) {
    expect(Object.keys(texts), file).toEqual(Object.keys(english))
    for (const [key, text] of Object.entries(texts)) {
      expect(text.trim(), `${file} ${key}`).not.toBe('')
      // As printed: ’ and not '.
      expect(text, `${file} ${key}`).not.toMatch(/\p{L}'\p{L}/u)
      expect(placeholders(text), `${file} ${key}`).toEqual(placeholders(english[key]!))
      // One and more, in the same texts everywhere.
      expect(text.split('|').length, `${file} ${key}`).toBe(english[key]!.split('|').length)
    }
  }
})

it('tells one from more as each language does', () => {
  const minutes = (count: number) => `${count} ${t('MINUTES', { count })}`
  setTexts(files['../i18n/en.json']!, 'en')
  expect([0, 1, 2].map(minutes)).toEqual(['0 minutes', '1 minute', '2 minutes'])
  setTexts(files['../i18n/fr.json']!, 'fr')
  expect([0, 1, 1.5, 2].map(minutes)).toEqual(['0 minute', '1 minute', '1.5 minute', '2 minutes'])
  expect(t('MINUTES')).toBe('minutes')
})

it('has no key twice: the later text would win, in whichever feature', () => {
  const sources = import.meta.glob<string>('../i18n/*.json', {
    eager: true,
    import: 'default',
    query: '?raw',
  })
  for (const [file, source] of Object.entries(sources)) {
    const keys = [...source.matchAll(/^ {2}"(\w+)"/gm)].map(([, key]) => key)
    expect(keys.length, file).toBeGreaterThan(0)
    expect(
      keys.filter((key, index) => keys.indexOf(key) < index),
      file,
    ).toEqual([])
  }
})
