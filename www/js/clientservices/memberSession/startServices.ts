import { service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { ConsentService } from '../account/consentService.ts'
import { PreferencesService } from '../account/preferencesService.ts'
import { UserNotificationService } from '../account/userNotificationService.ts'
import { ActivityService } from '../activities/activityService.ts'
import { HomeworkService } from '../activities/homeworkService.ts'
import { SkillsService } from '../activities/skillsService.ts'
import { AssessmentsService } from '../assessments/assessmentsService.ts'
import { CalmingService } from '../calmingStrategies/calmingService.ts'
import { PendingAgreements } from '../careTeam/pendingAgreements.ts'
import { AppointmentsService } from '../careTeam/appointmentsService.ts'
import { CareTeamService } from '../careTeam/careTeamService.ts'
import { CircleSupportService } from '../circleSupport/circleSupportService.ts'
import { MemberGroupsService } from '../community/memberGroupsService.ts'
import { SocialNotifications } from '../community/socialNotifications.ts'
import { FeatureService } from '../core/featureService.ts'
import type { MemberService } from '../core/memberService.ts'
import { SettingsService } from '../core/settingsService.ts'
import { GoalsService } from '../goals/goalsService.ts'
import { HabitDataService } from '../habits/habitDataService.ts'
import { HabitsService } from '../habits/habitsService.ts'
import { FeedService } from '../home/feedService.ts'
import { PathCompletion } from '../paths/pathCompletion.ts'
import { PathService } from '../paths/pathService.ts'
import { RelaxService } from '../relax/relaxService.ts'
import { SleepRoutineService } from '../sleepRoutine/sleepRoutineService.ts'
import { AudioService } from '../thoughts/audioService.ts'

/**
 * Those that act before a screen asks for them, in the order in which they get their parts of a user context. All
 * others load with their screens.
 */
const types: readonly (new () => MemberService)[] = [
  AccountService,
  PreferencesService,
  UserNotificationService,
  CareTeamService,
  ConsentService,
  AppointmentsService,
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
  SocialNotifications,
  AudioService,
  SettingsService,
  SkillsService,
  HomeworkService,
  PendingAgreements,
  FeatureService,
  RelaxService,
]

export const startServices = () => types.map((type) => service(type))
