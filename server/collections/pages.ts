/*
 * Keeps the texts of two printable pages and serves them as complete HTML documents. The key of a
 * page is its name in the address, in the type PageName and in the items that link to it. A link
 * begins with pageAddress(), gets its language from the content route, and is answered by the
 * route below, which translates the texts before it builds the markup.
 */
import type { FastifyInstance } from 'fastify'
import { open } from '../account/sessions.ts'
import { addressOf } from '../ground/addresses.ts'
import { Refusal } from '../ground/refusal.ts'
import { languageNamed, translated } from '../translations/translate.ts'

interface Page {
  title: string
  intro: string
  lines: string[]
}

/** To read, to print or to send to somebody: they open in the browser. */
export const pages = {
  'ten-questions': {
    title: 'Ten questions for an evening',
    intro: 'Take turns. Whoever asks only listens.',
    lines: [
      'What was the best quarter of an hour of your day?',
      'What did you think about on your way home?',
      'Who made you laugh last?',
      'What are you tired of?',
      'What would you like to be asked more often?',
      'Which smell takes you back to being ten years old?',
      'What have you changed your mind about?',
      'What do I do that does you good?',
      'What would help you this week?',
      'When shall we do this again?',
    ],
  },
  'sleep-diary': {
    title: 'A sleep diary on paper',
    intro:
      'Fill it in after breakfast, for a week. A guess is enough: please do not look at the clock at night.',
    lines: [
      'When did I go to bed?',
      'About how long was I awake?',
      'When did I get up?',
      'How rested am I, from 1 to 5?',
      'What was different yesterday?',
    ],
  },
} satisfies Record<string, Page>

/**
 * Stays a union of the two names because pages is checked with satisfies; annotated as
 * Record<string, Page>, its keys would widen to string.
 */
export type PageName = keyof typeof pages

export const pageAddress = (name: PageName) => addressOf(`/collections/pages/${name}`)

/** The browser has no session, so the address tells the language too. */
export function servePages(app: FastifyInstance) {
  app.get<{ Params: { name: PageName }; Querystring: { language?: string } }>(
    '/collections/pages/:name',
    open,
    (request, reply) => {
      const { name } = request.params
      // The type of name holds only for the compiler, while a request can carry any text.
      // Object.hasOwn also turns down inherited names such as toString, which a plain lookup would
      // find.
      if (!Object.hasOwn(pages, name)) throw new Refusal(404)
      const language = languageNamed(request.query.language)
      const { title, intro, lines } = translated<Page>(pages[name], language)
      reply.header('Content-Type', 'text/html; charset=utf-8')
      // The lang attribute wants a hyphen between language and region: pt_BR becomes pt-BR.
      return `<!doctype html><html lang="${language.replace('_', '-')}"><meta name="viewport" content="width=device-width">
<title>${title}</title><style>
body { max-width: 34rem; margin: 0 auto; padding: 2rem 1.25rem; color: #17323b; background: #f3f8f6; font: 1.125rem/1.5 system-ui, sans-serif }
h1 { line-height: 1.2 } li { margin-top: 1rem; padding-bottom: 2.5rem; border-bottom: 1px solid #7d9197 }
</style><h1>${title}</h1><p>${intro}</p><ol>${lines.map((line) => `<li>${line}</li>`).join('')}</ol></html>`
    },
  )
}
