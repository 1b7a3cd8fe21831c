import es from './es.json' with { type: 'json' }
import fr from './fr.json' with { type: 'json' }
import pt from './pt.json' with { type: 'json' }
import ptBr from './pt_BR.json' with { type: 'json' }

/** From the English of the sample content. */
const dictionaries: Record<string, Record<string, string>> = { es, fr, pt, pt_BR: ptBr }

/** By the names of their files of texts. */
export const languages = ['en', ...Object.keys(dictionaries)]

/** What members read of a record. Everything else, such as the name of a tool, stays as it is. */
const READ = new Set<string>([
  ...['name', 'title', 'text', 'description', 'caption', 'altText', 'script', 'category', 'authorName'],
  ...['shortDescription', 'byline', 'label', 'cardTitle', 'cardText', 'buttonText', 'imageAltText'],
  ...['intro', 'lines', 'authorsNote', 'agreementText', 'language', 'specialty', 'orientation', 'genders'],
  ...['statement', 'cardDescription'],
])

/** By the name of a file of texts: `pt-BR` and `pt_BR` are the same, and so are `fr-CA` and `fr`. */
export function languageNamed(name = '') {
  const wanted = name.replace('-', '_').toLowerCase()
  const names = Object.keys(dictionaries)
  return (
    names.find((language) => language.toLowerCase() === wanted) ??
    names.find((language) => language === wanted.slice(0, 2)) ??
    'en'
  )
}

/** The same record in that language. A text that is not translated yet stays English. */
export function translated<Content>(content: Content, language: string): Content {
  const dictionary = dictionaries[language]
  if (!dictionary) return content
  const translate = (piece: string) => spaced(dictionary[piece] ?? piece, language)
  return copy(content, (piece) => inWords(piece, translate)) as Content
}

/** French punctuation keeps to its word, by a narrow space. */
const spaced = (text: string, language: string) =>
  language === 'fr' ? text.replace(/ (?=[?!:;»])|(?<=«) /g, '\u202f') : text

/** Such as "5 minutes", of which the word alone is translated. */
const AMOUNT = /^\d+ /
const inWords = (piece: string, change: (words: string) => string) =>
  (AMOUNT.exec(piece)?.[0] ?? '') + change(piece.replace(AMOUNT, ''))

/** Every text of a record that needs a translation, paragraph by paragraph. */
export function textsOf(content: unknown) {
  const pieces = new Set<string>()
  copy(content, (piece) => {
    if (/\p{L}/u.test(piece)) pieces.add(piece.replace(AMOUNT, ''))
    return piece
  })
  return [...pieces]
}

function copy(value: unknown, change: (piece: string) => string, isRead = false): unknown {
  if (typeof value === 'string') return isRead ? inPieces(value, change) : value
  if (Array.isArray(value)) return value.map((entry) => copy(entry, change, isRead))
  if (!value || typeof value !== 'object') return value
  return Object.fromEntries(
    Object.entries(value).map(([key, entry]) => [key, copy(entry, change, READ.has(key))]),
  )
}

const inPieces = (text: string, change: (piece: string) => string) =>
  text
    .split(/(<\/?p>|\n\n)/)
    .map((piece, index) => (index % 2 === 0 && piece ? change(piece) : piece))
    .join('')
