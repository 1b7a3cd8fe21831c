/*
 * Answers two GET routes, one with the catalogue of exercises and one with the preferences a
 * member can set before them. Both take their data from module constants and pass it through
 * `translated` with the language found for `member.id`, so the request must already carry a
 * member. The exported array joins these routes with `relaxMedia`, so that one list brings in
 * both.
 */
import type { FastifyInstance } from 'fastify'
import { memberLanguage } from '../account/memberTexts.ts'
import type { Subsystem } from '../subsystem.ts'
import { translated } from '../translations/translate.ts'
import { catalogue } from './catalogue.ts'
import { relaxMedia } from './media.ts'
import { options } from './options.ts'

const exercises: Subsystem = {
  routes(app: FastifyInstance) {
    // The language is looked up on each request, so the one shared catalogue serves members of
    // different languages.
    app.get('/meditations', ({ member }) => translated(catalogue, memberLanguage(member.id)))
    // `Object.values` drops names such as `endingOfNight` and keeps the order of declaration. Both
    // endings are in the list under the same key, so only their ids, 4 and 8, tell them apart.
    app.get('/meditations/preferences', ({ member }) =>
      translated(Object.values(options), memberLanguage(member.id)),
    )
  },
}

/** The catalogue of exercises, and what they play. */
export const meditations = [exercises, relaxMedia]
