import { rows } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Member } from './members.ts'

/** Nobody speaks in the name of the service, or of somebody else who works for it. */
export function checkNickname({ id }: Pick<Member, 'id'>, nickname: string) {
  const staff = rows<Pick<Member, 'publicName' | 'firstName' | 'lastName'>>`
    SELECT publicName, firstName, lastName FROM practitioners JOIN members ON members.id = memberId
    WHERE memberId <> ${id}`
  const taken = staff.flatMap(({ publicName, firstName = '', lastName = '' }) => [
    publicName,
    firstName + lastName,
  ])
  const letters = lettersOf(nickname)
  if (['hollbrin', ...taken.map(lettersOf)].some((name) => letters.includes(name))) throw new Refusal(400)
}

/** "Coach Nóa 2" looks like "CoachNoa". */
const lettersOf = (name: string) => name.normalize('NFKD').toLowerCase().replace(/\P{L}/gu, '')
