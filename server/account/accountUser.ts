/*
 * Turns a row of the members table into the object the member's app receives, with lookups from
 * the groups, sponsor, insurance and practitioner modules added. The context in members.ts calls
 * it. Number flags become booleans, and the JSON texts in roles and location are parsed on the
 * way.
 */
import type {
  PersonalDetails,
  AccountRole,
  AccountUser,
} from '../../www/js/clientservices/account/accountUser.ts'
import { hopeBoardOf } from '../community/groups.ts'
import { insuranceOf } from '../therapy/insurance.ts'
import type { Member } from './members.ts'
import { practitionerOf } from './practitioners.ts'
import { sponsorOf } from './sponsor.ts'

type Location = PersonalDetails['location']

/** The member as the member's own app sees them. */
export function accountUser(member: Member): AccountUser {
  // The fields are picked by hand rather than spread from the row, which keeps the password hash
  // and codeAtSignIn out of the reply. The two phones differ: user.phone is the number that codes
  // go to, account.phone is contactPhone.
  return {
    userId: member.id,
    user: {
      id: member.id,
      email: member.email,
      emailVerifiedAt: member.emailVerifiedAt,
      phone: member.phone,
      phoneVerifiedAt: member.phoneVerifiedAt,
      twoFactor: member.twoFactor,
      phi: Boolean(member.phi),
      roles: JSON.parse(member.roles) as AccountRole[],
      name: member.name,
      publicName: member.publicName,
      generatedName: Boolean(member.generatedName),
      avatar: member.avatar,
      hollbrin: false,
      banned: Boolean(member.banned),
      passcode: member.passcode,
      createdAt: member.createdAt,
      createdAtStr: new Date(member.createdAt).toISOString(),
      personalGroupId: hopeBoardOf(member.id),
    },
    account: {
      id: member.id,
      firstName: member.firstName,
      lastName: member.lastName,
      birthDate: member.birthDate,
      gender: member.gender,
      phone: member.contactPhone,
      ...sponsorOf(member.id),
      ...insuranceOf(member.id),
      location: member.location ? (JSON.parse(member.location) as Location) : undefined,
    },
    practitioner: practitionerOf(member),
    passwordChangeRequired: Boolean(member.passwordChangeRequired),
  }
}
