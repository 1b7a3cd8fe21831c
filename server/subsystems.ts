import { codes } from './account/codes.ts'
import { consents } from './account/consents.ts'
import { deletion } from './account/deletion.ts'
import { devices } from './account/devices.ts'
import { email } from './account/email.ts'
import { members } from './account/members.ts'
import { notices } from './account/notices.ts'
import { passcode } from './account/passcode.ts'
import { passwordChange } from './account/passwordChange.ts'
import { phone } from './account/phone.ts'
import { practitioners } from './account/practitioners.ts'
import { preferences } from './account/preferences.ts'
import { profile } from './account/profile.ts'
import { sessions } from './account/sessions.ts'
import { signIn } from './account/signIn.ts'
import { signUp } from './account/signUp.ts'
import { splitTests } from './account/splitTests.ts'
import { sponsor } from './account/sponsor.ts'
import { habits } from './habits/habits.ts'
import { progressReport } from './progress/progressReport.ts'
import { meditations } from './relax/meditations.ts'
import { groupSessions } from './sessions/groupSessions.ts'
import type { Subsystem } from './subsystem.ts'
import { screening } from './therapy/screening.ts'

/** In the order in which their tables and first data are made. */
export function subsystems(): Subsystem[] {
  return [
    members,
    practitioners,
    sessions,
    codes,
    signUp,
    signIn,
    preferences,
    consents,
    notices,
    email,
    phone,
    profile,
    passwordChange,
    passcode,
    devices,
    splitTests,
    sponsor,
    deletion,
    habits,
    progressReport,
    meditations,
    screening,
    groupSessions,
  ]
}
