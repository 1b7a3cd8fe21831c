import { codes } from './account/codes.ts'
import { consents } from './account/consents.ts'
import { members } from './account/members.ts'
import { notices } from './account/notices.ts'
import { practitioners } from './account/practitioners.ts'
import { preferences } from './account/preferences.ts'
import { sessions } from './account/sessions.ts'
import { signIn } from './account/signIn.ts'
import { signUp } from './account/signUp.ts'
import type { Subsystem } from './subsystem.ts'

/** In the order in which their tables and first data are made. */
export function subsystems(): Subsystem[] {
  return [members, practitioners, sessions, codes, signUp, signIn, preferences, consents, notices]
}
