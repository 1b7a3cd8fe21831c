import { expect, it } from 'vitest'
import { availableView, viewOfParam, type MeView } from './meTabs.ts'

it.each<[asked: MeView, enabled: MeView[], shown: MeView]>([
  ['SKILLS', ['JOURNEY', 'SKILLS'], 'SKILLS'],
  ['SKILLS', ['MOOD', 'ASSESSMENTS'], 'ASSESSMENTS'],
  ['MOOD', ['JOURNEY'], 'JOURNEY'],
  ['MOOD', [], 'MOOD'],
])('asked for %s, shows the next of %j: %s', (asked, enabled, shown) => {
  expect(availableView(asked, (view) => enabled.includes(view))).toBe(shown)
})

it('takes only a tab that is written as in addresses', () => {
  expect(['skills', 'Skills', 'skill', undefined].map(viewOfParam)).toEqual(['SKILLS', ...Array(3)])
})
