import { expect, it } from 'vitest'
import english from '../../../i18n/en.json'
import spanish from '../../../i18n/es.json'
import french from '../../../i18n/fr.json'
import portuguese from '../../../i18n/pt.json'
import brazilian from '../../../i18n/pt_BR.json'
import { setTexts } from '../../texts.ts'
import { feelingFamilies, searchFeelings } from './feelingLists.ts'
import { hashtagsIn, withoutMarkup } from './noteFeelings.ts'

const recent = (...texts: string[]) =>
  texts.map((valueString, id) => ({ id, valueString, display: valueString }))
const titles = (families: { title: string }[]) => families.map(({ title }) => title)

it.each(Object.entries({ english, spanish, french, portuguese, brazilian }))(
  'has a word of its own for every feeling in %s',
  (_, texts) => {
    setTexts(texts)
    const all = feelingFamilies([]).flatMap(({ feelings }) => feelings)
    expect(new Set(all).size).toBe(275)
    expect(all).toHaveLength(275)
  },
)

it('puts first what was used lately, and own words into the last family', () => {
  setTexts(english)
  const families = feelingFamilies(recent('Zesty', 'Calm', 'Loved', 'calm', 'Free'))
  expect(families[1]!.feelings.slice(0, 3)).toEqual(['Calm', 'Loved', 'Peaceful'])
  expect(families.at(-1)!.feelings.slice(0, 4)).toEqual(['Free', 'calm', 'Zesty', 'Sick'])
})

it.each([
  ['thank', ['Peaceful']],
  ['LIGHT hear', ['Joyful']],
  ['t n', ['Joyful', 'Peaceful', 'Powerful', 'Angry', 'Scared', 'Sad', 'Other']],
  ['(', []],
])('finds "%s"', (searched, found) => {
  setTexts(english)
  expect(titles(searchFeelings(feelingFamilies([]), searched))).toEqual(found)
})

it.each([
  ['I feel #Tired, #tired and #happy-ish', ['tired', 'happyish']],
  ['a lone # or #!!, and no#tag', []],
  ['#sad\n#tired', ['sad', 'tired']],
  ['Quel #été, mañana #ilusión!', ['été', 'ilusión']],
  ['line\n#sad', ['sad']],
])('hears in "%s" the feelings %j', (note, feelings) => expect(hashtagsIn(note)).toEqual(feelings))

it.each([
  ['slept <4 h, pain >6', 'slept <4 h, pain >6'],
  ['<3 you & <b class="x">me</b>,<br/>&nbsp;always<', '<3 you & me,always<'],
  ['<div\n style="a">x</div >', 'x'],
])('cuts only markup from %j', (note, text) => expect(withoutMarkup(note)).toBe(text))
