import { AccountService } from '../../clientservices/account/accountService.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { CalmingService } from '../../clientservices/calmingStrategies/calmingService.ts'
import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import type { ContentItemType } from '../../clientservices/collections/collections.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { ThoughtsService } from '../../clientservices/thoughts/thoughtsService.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { report, reportBegun, type ItemProps } from './itemProps.ts'

/** For tools that live in another tab: they lead back to this very collection. */
const backTo = ({ collectionId, homeworkId }: ItemProps) => ({
  backState: service(NavigationService).getCurrentState()!.name,
  backStateParams: { id: collectionId, homeworkId },
})

async function meditationCollectionItem(props: ItemProps) {
  const { activityId, title } = props.item
  if (!activityId) return
  const origin = { ...backTo(props), activitySource: 'COLLECTIONS' }
  // A way that stays closed is no news, and nothing has begun.
  await service(RelaxService)
    .goToRelaxActivity(activityId, origin)
    .then(
      () => reportBegun(props, title),
      () => {},
    )
}

function healthCollectionItem(props: ItemProps) {
  const { name, habitId } = props.item
  if (!name) return
  const habits = service(HabitsService)
  const own = habits
    .getAccountHabits()
    .find((habit) => habit.id !== habits.MOOD_HABIT_ID && habit.name.toLowerCase() === name.toLowerCase())
  // One that the member does not track yet is added when the screen opens.
  service(SkillsService).setSuggestedActivityId(own?.id ?? habitId)
  reportBegun(props, name)
  service(NavigationService).goToHabits(backTo(props))
}

async function goalCollectionItem(props: ItemProps) {
  const goals = service(GoalsService)
  const overlays = service(OverlayService)
  const { title = '' } = props.item
  const goalId = await overlays.loading.showForPromise(goals.addGoal(title, 'green'))
  const goal = goalId && goals.getGoal(goalId)
  // The member has signed out meanwhile.
  if (!service(AccountService).isLoggedIn()) return
  if (!goal) {
    void overlays.modalPopup.alert({ title: t('OH_NO'), template: t('GENERIC_ERROR') }).catch(() => {})
    return
  }
  report(props, title)
  goals.setActiveGoal(goalId)
  goals.setConsumableGoal(goal)
  goals.goToGoals({ goalId })
}

function thoughtCollectionItem(props: ItemProps) {
  const activity = service(ThoughtsService).getActivityByName(props.item.thoughtType?.toLowerCase() ?? '')
  if (!activity) return
  reportBegun(props, activity.activityName)
  service(SkillsService).setSuggestedActivityId(activity.activityName)
  service(NavigationService).goToThoughts(backTo(props))
}

function hopeCollectionItem(props: ItemProps) {
  if (!service(AccountService).getAccountUser().user?.personalGroupId) return
  if (!requireNetwork('PERSONAL_FEED_OFFLINE_ERROR')) return
  reportBegun(props, 'ADD_PICTURE_TO_HOPE_FEED')
  void service(ShellService).goToPersonalFeed()
}

export function openMood(props: ItemProps) {
  reportBegun(props)
  void service(NavigationService).navigate('app.tools-Mood')
}

function journeyCollectionItem(props: ItemProps) {
  const { guidedJourneyId, name } = props.item
  if (!guidedJourneyId) return
  const paths = service(PathService)
  const navigation = service(NavigationService)
  const next = paths.getNextActivityByPath(guidedJourneyId)
  const { backState, backStateParams } = backTo(props)
  report(props, name)
  if (next) {
    const { pathId, pathDayId: dayId } = next
    const wayBack = { backState: 'app.path', backStateParams: { backState } } as const
    void navigation.navigate('app.path-day', { pathId, dayId, ...wayBack })
  } else void navigation.navigate('app.path', { pathId: guidedJourneyId, backState, backStateParams })
}

const toolkit = {
  CALM_REMINDERS: {
    open: () => service(CalmingService).goToCalmingStrategies(),
    title: 'COLLECTION_CALM_REMINDERS_OPENED',
  },
  CIRCLE_OF_SUPPORT: {
    open: () => service(CircleSupportService).goToCircleSupport(),
    title: 'COLLECTION_CIRCLE_OF_SUPPORT_OPENED',
  },
  SLEEP_ROUTINE: {
    open: () => service(SleepRoutineService).goToSleepRoutines(),
    title: 'COLLECTION_SLEEP_ROUTINE_OPENED',
  },
}

async function toolkitCollectionItem(props: ItemProps) {
  const { toolKitType } = props.item
  // A newer server may know more tools.
  if (!toolKitType || !Object.hasOwn(toolkit, toolKitType)) return
  const tool = toolkit[toolKitType]
  await tool.open().then(
    () => report(props, tool.title),
    () => {},
  )
}

/** What a tap on the tile of a tool does. */
export const toolItems: Partial<Record<ContentItemType, (props: ItemProps) => unknown>> = {
  MEDITATION: meditationCollectionItem,
  HABIT: healthCollectionItem,
  GOAL: goalCollectionItem,
  THOUGHT: thoughtCollectionItem,
  HOPE: hopeCollectionItem,
  GUIDED_JOURNEY: journeyCollectionItem,
  TOOL_KIT: toolkitCollectionItem,
}
