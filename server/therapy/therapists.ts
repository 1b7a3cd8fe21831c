/*
 * Finds therapists for a state, counts them, lists the wishes they can meet and ranks them for a
 * member. It all starts from licensedIn, which refuses unknown states and works out licenses by a
 * fixed rule, so the count, the options and the search agree with each other. Then paidBy narrows
 * the result by carrier, and search scores, sorts and cuts it into pages. Languages and
 * specialties are exchanged as ids, which are places in LANGUAGES and SPECIALTIES counted from 1.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type {
  ClinicianPage,
  TherapistOptions,
} from '../../www/js/clientservices/therapy/therapistSearchService.ts'
import { US_STATES } from '../../www/js/helpers/usStates.ts'
import { memberLanguage } from '../account/memberTexts.ts'
import { isConnected, practitionerRecord } from '../careTeam/connections.ts'
import { profiles } from '../careTeam/profiles.ts'
import { castId } from '../cast/cast.ts'
import { everyone } from '../cast/people.ts'
import { run } from '../ground/database.ts'
import { count, field } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { translated } from '../translations/translate.ts'
import { carrierOf } from './insurance.ts'
import { openingsOf } from './openings.ts'

type Query = Partial<Record<'state' | 'insuranceCarrierId' | 'currentPage', string>>

const PAGE = 8
/**
 * The order matters: licensedIn uses a state's place in this list to decide who is licensed there.
 */
const STATES = Object.keys(US_STATES)
/** Nobody has a license there. */
const WITHOUT_THERAPISTS = ['WY', 'GU', 'VI']

/** What members can wish. Ids are places in the lists of all. */
const namesOf = (firstName: string) => ({
  languages: (profiles[firstName]?.languages ?? []).map(({ language }) => language),
  specialties: (profiles[firstName]?.specialties ?? []).map(({ specialty }) => specialty),
})
const all = Object.keys(profiles).map(namesOf)
/**
 * Sorting makes the ids independent of the order of the profiles. A language added to a profile
 * can still shift the ids of those after it, and the same goes for the specialties below.
 */
const LANGUAGES = [...new Set(all.flatMap(({ languages }) => languages))].sort()
const SPECIALTIES = [...new Set(all.flatMap(({ specialties }) => specialties))].sort()

/** Finds therapists for members who look for one. */
export const therapists: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS therapyContactRequests (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      state TEXT NOT NULL,
      PRIMARY KEY (memberId, state)
    );
  `,
  routes(app: FastifyInstance) {
    app.get<{ Querystring: Query }>('/account/clinicianCount', async ({ query }) => ({
      clinicians: licensedIn(query.state).length,
    }))
    app.post<{ Querystring: Query }>('/account/contactRequest', async ({ member, query }) => {
      const state = checkedState(query.state)
      // The key is member and state together, so asking again for the same state changes nothing
      // instead of failing.
      run`INSERT INTO therapyContactRequests VALUES (${member.id}, ${state}) ON CONFLICT DO NOTHING`
    })
    // Translation comes last, because the ids are found by the untranslated names and have to be
    // the same in every language.
    app.get<{ Querystring: Query }>('/support/therapistOptions', async ({ member, query }) =>
      translated(
        optionsOf(licensedIn(query.state).filter(paidBy(count(query.insuranceCarrierId)))),
        memberLanguage(member.id),
      ),
    )
    // A carrier of 0 makes paidBy let everybody through.
    app.post('/account/clinicians', async (request) => search(request, 0))
    // Uses the stored plan, not something in the request; a member without one gets 0 and so the
    // unrestricted search. With carrier 803, user 7 drops out because 810 divides by five, while
    // user 8 stays.
    app.post('/account/insurance/clinicians', async (request) =>
      search(request, carrierOf(request.member.id)),
    )
  },
}

/**
 * Later lookups by state depend on this check, since the value comes unchecked from a query or a
 * body.
 */
function checkedState(state: unknown) {
  if (typeof state !== 'string' || !STATES.includes(state)) throw new Refusal(400)
  return state
}

/** In their own state, and in half of the others. */
function licensedIn(given: unknown) {
  const state = checkedState(given)
  if (WITHOUT_THERAPISTS.includes(state)) return []
  // Returning an empty or a one-element list lets flatMap filter and convert in one pass.
  return everyone.flatMap(({ firstName, city, work }) => {
    const userId = castId(firstName)
    // The comma keeps a city in West Virginia from counting as Virginia. Elsewhere the state's
    // place and the user id must add up to an even number: place 4 takes even ids, place 5 odd
    // ones. A missing id gives NaN here, which is not even, and the next line drops it in any
    // case.
    const isLicensed = city.endsWith(`, ${US_STATES[state]}`) || (STATES.indexOf(state) + userId!) % 2 === 0
    if (!userId || !work?.gender || !isLicensed) return []
    return [{ userId, gender: work.gender, ...namesOf(firstName) }]
  })
}

type Therapist = ReturnType<typeof licensedIn>[number]

/** Each carrier pays for most of them. */
const paidBy =
  (carrierId: number) =>
  ({ userId }: Therapist) =>
    !carrierId || (userId + carrierId) % 5 > 0

/** As the list of all names has them, where anybody offers them. */
function offered(names: string[], by: string[][]) {
  // Ids are given before filtering, so a name keeps its own even when those before it are left
  // out: if only the third is offered, its id is 3. That is what lets search look it up at index
  // 2.
  return names.map((name, index) => ({ id: index + 1, name })).filter(({ name }) => by.flat().includes(name))
}

/**
 * Genders have no ids and reach the client as translated words, which is why search translates a
 * therapist's gender before comparing.
 */
const optionsOf = (found: Therapist[]): TherapistOptions => ({
  languages: offered(
    LANGUAGES,
    found.map(({ languages }) => languages),
  ).map(({ id, name }) => ({ id, language: name })),
  genders: [...new Set(found.map(({ gender }) => gender))],
  specialties: offered(
    SPECIALTIES,
    found.map(({ specialties }) => specialties),
  ).map(({ id, name }) => ({ id, specialty: name })),
})

/** Those who have most of what the member wishes come first, and of these who has time first. */
function search(request: FastifyRequest, carrierId: number): ClinicianPage {
  const { member } = request
  const language = memberLanguage(member.id)
  const location = field(request, 'location') as { state?: unknown } | undefined
  const genders = list(request, 'genders')
  // An id outside the list becomes undefined, which no therapist has, so it counts as a wish not
  // met instead of causing an error.
  const languages = list(request, 'languages').map((id) => LANGUAGES[Number(id) - 1])
  const specialties = list(request, 'specialties').map((id) => SPECIALTIES[Number(id) - 1])
  // A missing location leaves the state undefined, which licensedIn refuses. Therapists the member
  // is already connected with are left out, also from the total.
  const found = licensedIn(location?.state)
    .filter(({ userId }) => !isConnected(member.id, userId))
    .filter(paidBy(carrierId))
    .map((therapist) => {
      const has = [...therapist.languages, ...therapist.specialties]
      // Holds one boolean for each wish, while all genders together add just one. With two of
      // three wishes met and a fitting gender, 3 of 4 gives 75.
      const met = [...languages, ...specialties].map((wish) => has.includes(wish!))
      // One of them is all that anybody can be.
      if (genders.length)
        met.push(genders.includes(translated({ genders: therapist.gender }, language).genders))
      // Without wishes everybody gets 100, which avoids dividing by zero. Openings are in
      // ascending order, so the first is the soonest; Infinity puts those without one last among
      // equals.
      return {
        userId: therapist.userId,
        preferencesPercentage: met.length ? Math.round((met.filter(Boolean).length / met.length) * 100) : 100,
        firstOpening: openingsOf(therapist.userId)[0] ?? Infinity,
      }
    })
    .sort((a, b) => b.preferencesPercentage - a.preferencesPercentage || a.firstOpening - b.firstOpening)
  // Pages count from 1, and lower numbers are raised to it. Page 2 takes indexes 8 to 15; a page
  // past the end is empty, while the total stays the same.
  const currentPage = Math.max(count((request.query as Query).currentPage, 1), 1)
  const page = found.slice((currentPage - 1) * PAGE, currentPage * PAGE)
  // Full records are built only after the cut, for the eight at most that are sent.
  const records = page.map(({ userId, preferencesPercentage }) => ({
    ...practitionerRecord(userId),
    preferencesPercentage,
  }))
  return { list: translated(records, language), currentPage, totalItems: found.length, itemsPerPage: PAGE }
}

/**
 * A missing field means no wishes of that kind, while a value that is not a list is refused.
 */
function list(request: FastifyRequest, name: string) {
  const value = field(request, name) ?? []
  if (!Array.isArray(value)) throw new Refusal(400)
  return value as unknown[]
}
