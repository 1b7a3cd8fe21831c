import { expect, it } from 'vitest'
import type { Texts } from '../../texts.ts'
import { getCategoryOrder, getSubGoalKeys, suggestionsWith } from './stepSuggestions.ts'

const files = import.meta.glob<Texts>('../../../i18n/goalSteps/*.json', { eager: true, import: 'default' })

it('has every suggestion in all five languages, each once', () => {
  const keys = [...getCategoryOrder(), ...getSubGoalKeys().flat()].sort()
  expect(keys).toHaveLength(12 + 157)
  expect(Object.keys(files)).toHaveLength(5)
  for (const [file, texts] of Object.entries(files)) {
    expect(Object.keys(texts).sort(), file).toEqual(keys)
    expect(new Set(Object.values(texts)).size, file).toBe(keys.length)
  }
})

it('finds suggestions by a part of their words, and leaves empty groups out', () => {
  const groups = [
    { title: 'People', items: ['Call Sam', 'Write a note'], shouldExpand: false },
    { title: 'Home', items: ['Don’t make my bed'], shouldExpand: false },
  ]
  expect(suggestionsWith('cAL', groups)).toEqual([
    { title: 'People', items: ['Call Sam'], shouldExpand: true },
  ])
  expect(suggestionsWith("don't", groups)).toHaveLength(1)
  expect(suggestionsWith('', groups)).toBe(groups)
  expect(suggestionsWith('swim', groups)).toEqual([])
})
