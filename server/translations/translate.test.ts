import { expect, it } from 'vitest'
import { agreementTexts } from '../careTeam/agreementTexts.ts'
import { profiles } from '../careTeam/profiles.ts'
import { library } from '../collections/library/library.ts'
import { pages } from '../collections/pages.ts'
import { cards } from '../home/contentCards.ts'
import { calmMind } from '../paths/calmMind/calmMind.ts'
import { catalogue } from '../relax/catalogue.ts'
import { captions } from '../relax/captions.ts'
import { options } from '../relax/options.ts'
import { languageNamed, textsOf, translated } from './translate.ts'

it.each([
  ['EN', 'en'],
  ['FR', 'fr'],
  ['pt-BR', 'pt_BR'],
  ['PT', 'pt'],
  ['es-MX,es;q=0.9', 'es'],
  [undefined, 'en'],
])('knows the language that %s asks for', (header, language) => {
  expect(languageNamed(header)).toBe(language)
})

it.each(['es', 'fr', 'pt', 'pt_BR'])('has every text of the sample content in %s', (language) => {
  const people = Object.values(profiles).map(({ statement }) => ({ statement }))
  const tools = [
    library,
    Object.values(pages),
    calmMind,
    catalogue,
    Object.values(options),
    Object.values(captions),
  ]
  const content = [agreementTexts, people, tools, cards]
  const texts = textsOf(content)
  const kept = texts.filter((text) => translated({ text }, language).text === text)
  // The same words in both languages.
  expect(kept.filter((text) => !['minutes', 'Collection'].includes(text))).toEqual([])
  expect(translated({ label: '5 minutes', type: 'GOAL' }, language)).toEqual({
    label: language === 'fr' ? '5 minutes' : '5 minutos',
    type: 'GOAL',
  })
})

it('keeps French punctuation on the line of its word', () => {
  expect(translated({ text: 'Who made you laugh last?' }, 'fr').text).toBe(
    'Qui t’a fait rire en dernier\u202f?',
  )
})
