/*
 * Keeps the people who support a member and the roles in which they do so. A request is read into
 * a name, a phone number and role ids, and the titles are added only when a supporter is shown, in
 * the member's language. The same context goes out with the app's start context and from its own
 * address.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type {
  CircleOfSupportContext,
  Supporter,
  SupporterRole,
} from '../../www/js/clientservices/circleSupport/supporter.ts'
import { memberLanguage } from '../account/memberTexts.ts'
import { field, optionalText, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { toolItems } from '../toolkit/toolItems.ts'
import { roleTitles } from './roleTitles.ts'

const LONGEST_NAME = 30

/**
 * The id is the place plus one, so a title must keep its place in all languages.
 */
const rolesFor = (memberId: number): SupporterRole[] =>
  roleTitles[memberLanguage(memberId)]!.map((title, index) => ({ id: index + 1, title }))

const supporters = toolItems({
  address: '/account/circleSupport/supporters',
  read: (request) => ({
    name: text(request, 'name', LONGEST_NAME),
    phoneNumber: optionalText(request, 'phoneNumber', 30) ?? '',
    roles: rolesIn(request),
  }),
  // The stored ids are replaced by roles in the order of the list, each once: 3, 1, 3 shows roles
  // 1 and 3.
  show: ({ roles, ...supporter }, memberId): Supporter => ({
    ...supporter,
    supporterRoles: rolesFor(memberId).filter(({ id }) => roles.includes(id)),
  }),
})

function rolesIn(request: FastifyRequest) {
  const roles = field(request, 'supporterRoles')
  if (!Array.isArray(roles)) throw new Refusal(400)
  const ids = (roles as SupporterRole[]).map(({ id }) => id)
  // With six English titles 1 to 6 pass, while 0, 7 and 1.5 are refused. An empty list passes.
  if (!ids.every((id) => Number.isSafeInteger(id) && id > 0 && id <= roleTitles.en!.length))
    throw new Refusal(400)
  return ids
}

const contextOf = (memberId: number): CircleOfSupportContext => ({
  supporters: supporters.of(memberId),
  systemSupporterRoles: rolesFor(memberId),
  userSupporterRoles: [],
})

/** Who is there for a member, and how. */
export const circleOfSupport: Subsystem = {
  context: ({ id }) => ({ circleOfSupportContext: contextOf(id) }),
  routes(app: FastifyInstance) {
    app.get('/account/circleSupport', ({ member }) => contextOf(member.id))
    supporters.routes(app)
  },
}
