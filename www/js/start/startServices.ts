import { ActivityService } from '../clientservices/activities/activityService.ts'
import { HomeworkService } from '../clientservices/activities/homeworkService.ts'
import { SkillsService } from '../clientservices/activities/skillsService.ts'
import { AssessmentsService } from '../clientservices/assessments/assessmentsService.ts'
import { CalmingService } from '../clientservices/calmingStrategies/calmingService.ts'
import { AgreementsService } from '../clientservices/careTeam/agreementsService.ts'
import { CircleSupportService } from '../clientservices/circleSupport/circleSupportService.ts'
import { MemberGroupsService } from '../clientservices/community/memberGroupsService.ts'
import { FeatureService } from '../clientservices/core/featureService.ts'
import type { MemberService } from '../clientservices/core/memberService.ts'
import { SettingsService } from '../clientservices/core/settingsService.ts'
import { GoalsService } from '../clientservices/goals/goalsService.ts'
import { HabitDataService } from '../clientservices/habits/habitDataService.ts'
import { HabitsService } from '../clientservices/habits/habitsService.ts'
import { FeedService } from '../clientservices/home/feedService.ts'
import { PathCompletion } from '../clientservices/paths/pathCompletion.ts'
import { PathService } from '../clientservices/paths/pathService.ts'
import { RelaxService } from '../clientservices/relax/relaxService.ts'
import { SleepRoutineService } from '../clientservices/sleepRoutine/sleepRoutineService.ts'
import { AudioService } from '../clientservices/thoughts/audioService.ts'
import { service } from '../foundation/reactive.ts'

/**
 * Those that act before a screen asks for them, in the order in which they get their parts of a user context. All
 * others load with their screens.
 */
const types: readonly (new () => MemberService)[] = [
  ActivityService,
  PathService,
  PathCompletion,
  AssessmentsService,
  CircleSupportService,
  CalmingService,
  SleepRoutineService,
  FeedService,
  HabitsService,
  HabitDataService,
  GoalsService,
  MemberGroupsService,
  AudioService,
  SettingsService,
  SkillsService,
  HomeworkService,
  AgreementsService,
  FeatureService,
  RelaxService,
]

export const startServices = () => types.map((type) => service(type))
