import type { FastifyRequest } from 'fastify'
import { randomBytes } from 'node:crypto'
import type { UserContext } from '../../www/js/clientservices/memberSession/userContext.ts'
import { addHomework, type NewHomework } from '../activities/homework.ts'
import { memberById, type Member } from '../account/members.ts'
import { hashPassword } from '../account/passwords.ts'
import { setPreferences } from '../account/preferences.ts'
import { addSettledMember } from '../account/settledMember.ts'
import { sendQuestionnaire } from '../assessments/requests.ts'
import { addDocument } from '../careTeam/documents.ts'
import { firstDocuments } from '../careTeam/firstDocuments.ts'
import { addAppointment, type NewAppointment } from '../careTeam/appointments.ts'
import { careTeamOf, connect } from '../careTeam/connections.ts'
import { invite } from '../careTeam/invitations.ts'
import { signEverything } from '../careTeam/signatures.ts'
import { castId } from '../cast/cast.ts'
import { addGroup, joinGroup } from '../community/groups.ts'
import { keepPost } from '../community/posts.ts'
import { row, run, together } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'

/** What a test wishes of a member. Left alone, it is settled: nothing pops up, no code is asked. */
export interface Wishes {
  email?: string
  password?: string
  name?: string
  /** When given, a sign-in asks for a code as the account's mode says. */
  twoFactor?: 'email' | 'sms' | 'off'
  onboarded?: boolean
  termsAccepted?: boolean
  emailConfirmed?: boolean
  passwordChangeRequired?: boolean
  phi?: boolean
  roles?: string[]
  passcode?: string
  /** The account is so many days old. */
  daysOld?: number
  preferences?: Record<string, string>
  /** Questionnaires that wait for them, sent by the system, by their ids. */
  questionnaires?: number[]
  /** Their own choice. Without one, the server makes a name up. */
  nickname?: string
  /** Noa looks after them, and has written so many messages. */
  messagesFromCoach?: number
  /** Who looks after them, by first name: `['Ines']`. */
  careTeam?: string[]
  /** Booked with Noa, or with whom they say, so many minutes from now. */
  appointments?: (Partial<NewAppointment> & { startsIn: number; with?: string })[]
  /** What the care team has asked them to do. */
  homework?: NewHomework[]
  /** The care team has written down Robin's documents for them, too. */
  hasDocuments?: boolean
  /** The organizations of their care team ask for a signature. */
  agreementsWait?: boolean
  /** The first name of a coach who would like to look after them. */
  invitedBy?: string
  /** The name of a chat group that they are in. The first member makes it. */
  chatGroup?: string
  /** Laid over the user context, one level deep: `{ userNotification: { newDocuments: true } }`. */
  context?: Partial<UserContext>
}

export interface MadeMember {
  id: number
  email: string
  phone: string
  password: string
  name: string
  /** A session token. */
  session: string
  /** Those that were wished for, the coach's first. */
  chatIds: number[]
  appointmentIds: number[]
}

const overlays = new Map<number, Partial<UserContext>>()
const usualPassword = 'Quiet-River-7'
let usualHash: Promise<string> | undefined

export async function makeMember(wishes: Wishes): Promise<Omit<MadeMember, 'session'>> {
  const { email = `${randomBytes(6).toString('hex')}@example.org`, name = 'Robin' } = wishes
  const { password = usualPassword, twoFactor } = wishes
  const hash = password === usualPassword ? (usualHash ??= hashPassword(password)) : hashPassword(password)
  const id = addSettledMember({ email, name, password: await hash })

  run`UPDATE members SET
    twoFactor = ${twoFactor ?? 'sms'}, codeAtSignIn = ${twoFactor !== undefined},
    passwordChangeRequired = ${wishes.passwordChangeRequired ?? false}, phi = ${wishes.phi ?? false},
    roles = ${JSON.stringify(wishes.roles ?? [])}, passcode = ${wishes.passcode},
    createdAt = createdAt - ${(wishes.daysOld ?? 0) * DAY} WHERE id = ${id}`
  if (wishes.onboarded === false) run`DELETE FROM preferences WHERE memberId = ${id}`
  if (wishes.emailConfirmed === false) run`UPDATE members SET emailVerifiedAt = NULL WHERE id = ${id}`
  if (wishes.termsAccepted === false) run`DELETE FROM consents WHERE memberId = ${id}`
  const chosen = Object.entries(wishes.preferences ?? {})
  setPreferences(
    id,
    chosen.map(([preference, value]) => ({ preference, value })),
  )
  for (const questionnaire of wishes.questionnaires ?? []) sendQuestionnaire(id, questionnaire)
  overlays.set(id, wishes.context ?? {})
  if (wishes.nickname)
    run`UPDATE members SET publicName = ${wishes.nickname}, generatedName = 0 WHERE id = ${id}`
  if (wishes.hasDocuments) firstDocuments.forEach((document) => addDocument(id, document))
  for (const request of wishes.homework ?? []) addHomework(id, request)
  if (wishes.invitedBy) invite(id, castId(wishes.invitedBy)!)
  const { phone } = memberById(id) as Member
  const chatIds = openChats(id, wishes)
  if (!wishes.agreementsWait)
    careTeamOf(id).forEach(({ organizationId }) => signEverything(id, organizationId))
  const appointmentIds = (wishes.appointments ?? []).map(({ startsIn, with: host = 'Noa', ...wish }) => {
    const startTime = Date.now() + startsIn * 60_000
    return addAppointment({ hostId: castId(host)!, memberIds: [id], duration: 30, ...wish, startTime })
  })
  return { id, email, password, name, phone: phone!, chatIds, appointmentIds }
}

function openChats(memberId: number, { messagesFromCoach, careTeam = [], chatGroup, nickname }: Wishes) {
  const chatIds: number[] = []
  if (messagesFromCoach !== undefined) {
    const coach = castId('Noa')!
    const groupId = connect(memberId, coach)
    together(() => {
      for (let index = messagesFromCoach; index > 0; index--) {
        const title = `Message ${messagesFromCoach - index + 1}`
        keepPost({ groupId, creatorId: coach, title, createdAt: Date.now() - index * 60_000 })
      }
    })
    chatIds.push(groupId)
  }
  for (const firstName of careTeam) chatIds.push(connect(memberId, castId(firstName)!))
  if (chatGroup) {
    const known = row<{ id: number }>`SELECT id FROM groups WHERE name = ${chatGroup}`?.id
    if (known) joinGroup(known, memberId, nickname)
    chatIds.push(known ?? addGroup({ groupType: 'GROUP', name: chatGroup, creatorId: memberId, nickname }))
  }
  return chatIds
}

/** The user context as the test wishes it. */
export function laidOver(request: FastifyRequest, payload: unknown): unknown {
  const overlay = request.url === '/app/account/context' && overlays.get(request.member?.id)
  if (!overlay) return payload
  const context = { ...(payload as Record<string, object>) }
  for (const [name, slice] of Object.entries(overlay)) {
    context[name] = Array.isArray(slice) ? slice : { ...context[name], ...(slice as object) }
  }
  return context
}
