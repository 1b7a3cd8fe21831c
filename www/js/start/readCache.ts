import { AccountService } from '../clientservices/account/accountService.ts'
import { ActivityService } from '../clientservices/activities/activityService.ts'
import { SkillsService } from '../clientservices/activities/skillsService.ts'
import { AssessmentsService } from '../clientservices/assessments/assessmentsService.ts'
import { CalmingService } from '../clientservices/calmingStrategies/calmingService.ts'
import { CircleSupportService } from '../clientservices/circleSupport/circleSupportService.ts'
import { GroupsService } from '../clientservices/community/groupsService.ts'
import { FeatureService } from '../clientservices/core/featureService.ts'
import { MemberService } from '../clientservices/core/memberService.ts'
import { SettingsService } from '../clientservices/core/settingsService.ts'
import { TokenService } from '../clientservices/core/tokenService.ts'
import { GoalsService } from '../clientservices/goals/goalsService.ts'
import { HabitsService } from '../clientservices/habits/habitsService.ts'
import { FeedService } from '../clientservices/home/feedService.ts'
import { PathService } from '../clientservices/paths/pathService.ts'
import { RelaxService } from '../clientservices/relax/relaxService.ts'
import { SleepRoutineService } from '../clientservices/sleepRoutine/sleepRoutineService.ts'
import { AudioService } from '../clientservices/thoughts/audioService.ts'
import { reportWithoutContent } from '../foundation/errors.ts'
import { service, type Service } from '../foundation/reactive.ts'
import { dropOldForms } from './dropOldForms.ts'

type Reader = new () => Service & { initFromLocalStorage(): Promise<unknown> }

const readers: readonly Reader[] = [
  TokenService,
  AccountService,
  ActivityService,
  HabitsService,
  SettingsService,
  SkillsService,
  GroupsService,
  AudioService,
  GoalsService,
  AssessmentsService,
  FeedService,
  PathService,
  FeatureService,
  CircleSupportService,
  CalmingService,
  SleepRoutineService,
  RelaxService,
]

/** What the last run knew of the member. A service that fails over its records keeps nobody from theirs. */
export async function readCache() {
  await dropOldForms().catch((error: unknown) => reportWithoutContent(error, 'Old records cannot be dropped'))
  await Promise.all(readers.map(readAlone))
}

async function readAlone(reader: Reader) {
  const one = service(reader)
  try {
    await one.initFromLocalStorage()
  } catch (error) {
    reportWithoutContent(error, 'A service failed over what the last run has stored')
    // It works with nothing; with what it failed over perhaps not.
    if (one instanceof MemberService) one.logout()
  }
}
