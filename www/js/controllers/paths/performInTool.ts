/*
 * Brings the member from an activity of a journey's day to the tool in which it is done.
 * `performInTool` looks the activity up in the catalogue and picks an opener, first by the entry's
 * name, then by its type. The openers share one signature, and each takes from the `Step` what it
 * needs. Some show the activity's info cards first and go on only when these are finished.
 */
import { AccountService } from '../../clientservices/account/accountService.ts'
import type { ActivityDefinition } from '../../clientservices/activities/activity.ts'
import { ActivityCatalogue } from '../../clientservices/activities/activityCatalogue.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { CalmingService } from '../../clientservices/calmingStrategies/calmingService.ts'
import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { AnxietySmartGoalService } from '../../clientservices/paths/anxietySmartGoalService.ts'
import { MeditationHabit } from '../../clientservices/paths/meditationHabit.ts'
import { activityInfoCardModal } from '../../clientservices/paths/modals.ts'
import type { PathDayActivity } from '../../clientservices/paths/path.ts'
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { ToolShortcutsService } from '../../clientservices/shell/toolShortcutsService.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { service } from '../../foundation/reactive.ts'
import type { Params } from '../../router/addresses.ts'

interface Step {
  activity: PathDayActivity
  entry: ActivityDefinition
  /** Of the day's screen, to which the tool leads back. */
  params: Params
}

/**
 * Shared by the three hope feed activities, which differ in name but end on the same screen.
 */
const goToHopeBoard = () => {
  const groupId = service(AccountService).getAccountUser().user?.personalGroupId
  return service(NavigationService).navigate('app.paths-feed', { groupId })
}

/**
 * Keyed by the `name` of the catalogue entry. `performInTool` awaits what an opener returns, so a
 * rejected promise reaches its caller.
 */
const BY_NAME: Record<string, (step: Step) => unknown> = {
  COMPLETED_ANXIETY_CALMING_STRATEGY_WIZARD: () => service(CalmingService).goToActivity(),
  COMPLETED_ANXIETY_SLEEP_ROUTINE_WIZARD: () => service(SleepRoutineService).goToActivity(),
  COMPLETED_ANXIETY_CIRCLE_OF_SUPPORT_WIZARD: () => service(CircleSupportService).goToActivity(),
  COMPLETED_ANXIETY_GOALS_WIZARD: ({ activity }) => service(GoalsService).goToAnxietyWizard(activity),
  COMPLETED_ANXIETY_YOUR_ANXIETY_GOALS: ({ activity }) =>
    service(AnxietySmartGoalService).defineSmartGoalModal.open({ activity }),
  COMPLETED_ANXIETY_LOOKING_BACK_AT_YOUR_GOAL: ({ activity }) =>
    service(AnxietySmartGoalService).reflectSmartGoalModal.open(activity),
  COMPLETED_MINDFUL_MEDITATION_HABIT: async ({ activity }) => {
    // Rejects when the member leaves the cards, and then the habit is not started.
    await showCardsBefore(activity)
    service(MeditationHabit).start(activity)
  },
  COMPLETED_EXPERIMENT: () => service(GoalsService).goToGoals({ backState: 'JOURNEY' }),
  ADD_PICTURE_TO_HOPE_FEED: goToHopeBoard,
  ADD_THOUGHT_TO_HOPE_FEED: goToHopeBoard,
  ADD_GOAL_TO_HOPE_FEED: goToHopeBoard,
}

/**
 * The fallback for entries whose name has no opener of its own. A type may be absent here too.
 */
const BY_TYPE: Partial<Record<NonNullable<ActivityDefinition['type']>, (step: Step) => unknown>> = {
  relax: ({ entry, params }) => {
    const exercise = service(RelaxService).getActivityById(entry.id!)
    service(ToolShortcutsService).goToSpecificRelax(exercise!, { backState: 'app.path-day' }, params)
  },
  thoughts: async ({ activity, entry }) => {
    await showCardsBefore(activity)
    // Set before the navigation, so that the suggestion is in place when the list opens.
    service(SkillsService).setSuggestedActivityId(entry.name)
    return service(NavigationService).navigate('app.paths-thoughts-list')
  },
  goals: () => service(GoalsService).goToGoals(),
}

/** Fulfilled when the member goes on from the last of them; rejects when they do not. */
export async function showCardsBefore(activity: PathDayActivity) {
  // With no cards, missing or empty, this is fulfilled at once and the tool opens directly.
  if (activity.infoCards?.length) await activityInfoCardModal.open(activity)
}

/** Opens the tool in which an activity is done. The tool reports it. */
export async function performInTool(activity: PathDayActivity, params: Params) {
  const entry = service(ActivityCatalogue).getActivityById(activity.activityId)
  if (!entry) return
  // The name wins: `COMPLETED_EXPERIMENT` opens the goals with a `backState` even if its type is
  // `goals`, whose own opener passes none. Without a match `open` is not a function to call, and
  // nothing happens.
  const open = BY_NAME[entry.name] ?? (entry.type && BY_TYPE[entry.type])
  await open?.({ activity, entry, params })
}
