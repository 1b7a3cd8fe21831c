import { AccountService } from '../../clientservices/accountService.ts'
import { ActivityService } from '../../clientservices/activityService.ts'
import { AudioService } from '../../clientservices/audioService.ts'
import { CalmingService } from '../../clientservices/calmingService.ts'
import { CircleSupportService } from '../../clientservices/circleSupportService.ts'
import { FeatureService } from '../../clientservices/featureService.ts'
import { FeedService } from '../../clientservices/feedService.ts'
import { GoalsService } from '../../clientservices/goalsService.ts'
import { GroupsService } from '../../clientservices/groupsService.ts'
import { HabitsService } from '../../clientservices/habitsService.ts'
import { PathService } from '../../clientservices/pathService.ts'
import { RelaxService } from '../../clientservices/relaxService.ts'
import { SettingsService } from '../../clientservices/settingsService.ts'
import { SkillsService } from '../../clientservices/skillsService.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutineService.ts'
import { TokenService } from '../../clientservices/tokenService.ts'
import { service, type Service } from '../../foundation/reactive.ts'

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
  FeedService,
  PathService,
  FeatureService,
  CircleSupportService,
  CalmingService,
  SleepRoutineService,
  RelaxService,
]

/** What the last run knew of the member. A record that cannot be read counts as missing. */
export function readCache() {
  return Promise.all(readers.map((reader) => service(reader).initFromLocalStorage()))
}
