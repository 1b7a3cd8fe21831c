import { addDays, type DateLike } from '../../helpers/dates.ts'
import { t, type TextKey } from '../../texts.ts'
import type { Practitioner } from './careTeam.ts'

type Named = Pick<Practitioner, 'firstName' | 'displayFullName'> & { lastName?: string }

/** As members see a coach or therapist: not all show their whole name. */
export function practitionerName({ firstName, lastName, displayFullName }: Named) {
  if (!lastName) return firstName
  return `${firstName} ${displayFullName ? lastName : `${lastName[0]}.`}`
}

/** Who looks after the member, in the texts about a connection: an organisation, or somebody who works for none. */
export const getConnectionName = (practitioner: Practitioner) =>
  practitioner.organization?.organizationName ?? practitioner.fullName ?? practitionerName(practitioner)

/** What they are: the server's own words, or whether they coach or treat. */
export const practitionerTitle = ({ title, coach }: Pick<Practitioner, 'title' | 'coach'>) =>
  title || t(coach ? 'COACH' : 'THERAPIST')

/** Counted from the start of today, each span has room for one day more than its name says. */
const SPANS: [days: number, TextKey][] = [
  [3, 'IN_THE_NEXT_2_DAYS'],
  [8, 'IN_THE_NEXT_7_DAYS'],
  [15, 'IN_THE_NEXT_2_WEEKS'],
  [Infinity, 'IN_THE_NEXT_MONTH'],
]

/** How soon a therapist has time. */
export function availability(firstFree?: DateLike | null): TextKey {
  if (!firstFree) return 'NO_AVAILABILITY'
  const today = new Date(new Date().setHours(0, 0, 0, 0))
  const time = new Date(firstFree)
  return SPANS.find(([days]) => days === Infinity || time < addDays(today, days))![1]
}
