import type { Subsystem } from '../subsystem.ts'
import { codes } from './codes.ts'
import { consents } from './consents.ts'
import { countryList } from './countries.ts'
import { crisisHelp } from './crisisHelp.ts'
import { deletion } from './deletion.ts'
import { devices } from './devices.ts'
import { email } from './email.ts'
import { members } from './members.ts'
import { notices } from './notices.ts'
import { passcode } from './passcode.ts'
import { passwordChange } from './passwordChange.ts'
import { phone } from './phone.ts'
import { practitioners } from './practitioners.ts'
import { preferences } from './preferences.ts'
import { profile } from './profile.ts'
import { sessions } from './sessions.ts'
import { signIn } from './signIn.ts'
import { signUp } from './signUp.ts'
import { splitTests } from './splitTests.ts'
import { sponsor } from './sponsor.ts'

/** Called late: signing up needs to know all subsystems. */
export const account = (): Subsystem[] => [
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
  countryList,
  passwordChange,
  passcode,
  devices,
  splitTests,
  sponsor,
  crisisHelp,
  deletion,
]
