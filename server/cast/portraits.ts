import { addressOf } from '../ground/addresses.ts'
import { row } from '../ground/database.ts'
import { everyone } from './people.ts'

/** The picture of a coach or therapist. */
export function portraitOf(memberId: number) {
  const found = row<{ firstName: string }>`SELECT firstName FROM castMembers WHERE memberId = ${memberId}`
  const person = everyone.find(({ firstName }) => firstName === found?.firstName)
  return person?.work && addressOf(`/pictures/people/${person.firstName}`)
}
