import type { FastifyInstance } from 'fastify'
import type { WebSocket } from 'ws'
import type { UserContext } from '../www/js/clientservices/memberSession/userContext.ts'
import type { Member } from './account/members.ts'

/** Robin, Noa and Ines. The others are found by `castId`. */
export interface FirstPeople {
  member: number
  coach: number
  therapist: number
}

/** A feature has a folder, and exports one of these or a list to `subsystems.ts`. */
export interface Subsystem {
  /** `CREATE TABLE IF NOT EXISTS …`. Rows of a member go with the member: `ON DELETE CASCADE`. */
  tables?: string
  /** Paths stand under `/app`. `request.member` is the signed-in member, except in open routes. */
  routes?(app: FastifyInstance): void
  /** Takes a member's live connection to a path under `/app`, when the path is this subsystem's and theirs. */
  connect?(path: string, member: Member): ((socket: WebSocket) => void) | undefined
  /** Its members of the user context. */
  context?(member: Member): Partial<UserContext>
  /** What an account starts with. */
  welcome?(memberId: number): void
  /** What a new database holds, so that the screens have something to show. Runs once all of its tables are new. */
  firstData?(people: FirstPeople): void
  /** What the cast does while the server runs, by `every` of `cast/clock.ts`. */
  live?(): void
}
