import { AccountService } from '../../clientservices/accountService.ts'
import { ActivityService } from '../../clientservices/activityService.ts'
import { AudioService } from '../../clientservices/audioService.ts'
import { CalmingService } from '../../clientservices/calmingService.ts'
import { GoalsService } from '../../clientservices/goalsService.ts'
import { GroupsService } from '../../clientservices/groupsService.ts'
import { HabitsService } from '../../clientservices/habitsService.ts'
import { MemberService } from '../../clientservices/memberService.ts'
import { SkillsService } from '../../clientservices/skillsService.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutineService.ts'
import { TokenService } from '../../clientservices/tokenService.ts'
import { madeServices, service } from '../../foundation/reactive.ts'

/** Leaves nothing of the member in memory. */
export function forgetMember() {
  service(AccountService).clearData()
  service(ActivityService).logout()
  service(HabitsService).logout()
  service(GoalsService).logout()
  service(GroupsService).logout()
  service(AudioService).logout()
  service(SkillsService).logout()
  service(TokenService).clear()
  service(CalmingService).clear()
  service(SleepRoutineService).clear()
  // Others hold something too, also services that came with a feature of which the start knows nothing.
  for (const other of madeServices()) if (other instanceof MemberService) other.logout()
}
