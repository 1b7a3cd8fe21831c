import { HomeworkService } from '../../clientservices/activities/homeworkService.ts'
import type { HomeworkRequest } from '../../clientservices/activities/homeworkRequest.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { asksForAnything, openHomework } from '../../clientservices/careTeam/homeworkRules.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { HabitTexts } from '../../clientservices/habits/habitTexts.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { ToolShortcutsService } from '../../clientservices/shell/toolShortcutsService.ts'
import { toolLooks, type ToolLook } from '../../components/toneIcon/toolLooks.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { ellipse } from '../../helpers/filters.ts'
import { keyOrText, t, type TextKey } from '../../texts.ts'

const LONGEST = 60

const LOOKS: Record<string, ToolLook> = {
  HABITS: toolLooks.habits,
  RELAX: toolLooks.relax,
  THOUGHTS: toolLooks.thoughts,
  GOALS: toolLooks.goals,
  COLLECTION: toolLooks.collections,
  JOURNEY: toolLooks.journeys,
}

const ANYTHING: Record<string, TextKey> = {
  THOUGHTS: 'HOMEWORK_ANY_THOUGHT',
  GOALS: 'HOMEWORK_ANY_GOAL',
  RELAX: 'HOMEWORK_ANY_RELAX',
  HABITS: 'HOMEWORK_ANY_HEALTH',
}

/** What the care team has asked the member to do, and the way to each task. */
export class HomeworkCtrl extends Controller {
  private readonly goals = service(GoalsService)
  private readonly habits = service(HabitsService)
  private readonly homework = service(HomeworkService)
  private readonly navigation = service(NavigationService)
  private readonly skills = service(SkillsService)
  private readonly tools = service(ToolShortcutsService)

  readonly homeworkRequests = this.derived(() => openHomework(this.homework.getHomeworkRequests()))

  async load() {
    // The names of the goals that are meant.
    void this.goals.updateGoalsContext()
    try {
      await this.homework.setHomeworkContext(await this.homework.getUserHomework())
    } catch (error) {
      reportUnlessHttp(error, 'Homework cannot be fetched')
    }
  }

  getLook({ activityCategory, activity }: HomeworkRequest) {
    return LOOKS[activityCategory ?? ''] ?? LOOKS[activity?.type?.toUpperCase() ?? ''] ?? LOOKS.HABITS!
  }

  getCategoryName(request: HomeworkRequest) {
    return this.homework.getCategoryName(request)
  }

  /** What it is about, each on a line of its own. */
  getLines(request: HomeworkRequest) {
    const { activityId, activity, auxiliaryId } = request
    const lines: string[] = []
    if (activityId) lines.push(ellipse(keyOrText(activity?.displayKey ?? activity?.title), LONGEST))
    if (asksForAnything(request)) lines.push(this.getCategoryText(request))
    if (auxiliaryId) lines.push(ellipse(this.getAuxActivity(request), LONGEST))
    return lines.filter((line) => line)
  }

  getCategoryText({ activityCategory }: HomeworkRequest) {
    const key = activityCategory && ANYTHING[activityCategory]
    return key ? t(key) : ''
  }

  getAuxActivity({ activityCategory, auxiliaryId = 0, activity }: HomeworkRequest) {
    if (activityCategory === 'JOURNEY') return keyOrText(activity?.displayKey)
    if (activityCategory === 'GOALS')
      return (this.goals.getGoal(auxiliaryId) ?? this.goals.getSubGoalById(auxiliaryId))?.title ?? ''
    const id = Number(auxiliaryId)
    const habit = this.habits.getAccountHabitById(id) ?? this.habits.getPotentialAccountHabitById(id)
    return habit ? service(HabitTexts).getHabitName(habit) : ''
  }

  async goToHomework(request: HomeworkRequest) {
    void this.open(request)
    try {
      await this.homework.markAsOpened(request.id)
    } catch (error) {
      return reportUnlessHttp(error, 'Homework is not marked as opened')
    }
    await this.load()
  }

  private open(request: HomeworkRequest) {
    const { id: homeworkId, activityCategory, activityId, auxiliaryId, activity } = request
    if (activityCategory === 'GOALS' || asksForAnything(request)) {
      this.skills.unsetSuggestedActivityId()
      return this.openCategory(activityCategory, activityCategory === 'GOALS' ? auxiliaryId : undefined)
    }
    if (activityCategory === 'COLLECTION' && activityId)
      return this.navigation.navigate('app.collection', { id: activityId, homeworkId })
    if (activityCategory === 'JOURNEY' && auxiliaryId) {
      const { pathId, pathDayId: dayId } = activity ?? {}
      return pathId && this.navigation.navigate('app.path-day', { pathId, dayId, homeworkId })
    }
    this.skills.setSuggestedActivityId(auxiliaryId ?? activity?.name)
    return this.openCategory(auxiliaryId ? activityCategory : this.homework.getActivityCategory(request))
  }

  /** Straight to the tool: Home would forget what is suggested there. */
  private openCategory(category = '', subGoalId?: number | string) {
    const backState = this.navigation.getCurrentState()?.name
    const name = category.toLowerCase()
    if (name !== 'goals') return this.tools.goToActivity(name, { backState })
    if (subGoalId) this.goals.setConsumableSubGoal(subGoalId)
    this.goals.goToGoals({ backState, ...(subGoalId && { subGoalId }) })
  }
}
