/*
 * Turns the name or id that a card, tile or link carries into a navigation. Tools go through
 * `NavigationService` or the shell, while exercises, journey days and communities open their
 * states on the router. Most methods start the navigation and return at once; `navigateToActivity`
 * hands back a promise because it has to wait for Home first. Names that match nothing open no
 * screen and raise no error.
 */
import { Service, service } from '../../foundation/reactive.ts'
import type { Params } from '../../router/addresses.ts'
import { PreferencesService } from '../account/preferencesService.ts'
import type { DayAction } from '../activities/dayAction.ts'
import { HomeworkService } from '../activities/homeworkService.ts'
import { SkillsService } from '../activities/skillsService.ts'
import { SuggestionsService } from '../activities/suggestionsService.ts'
import { AnalyticsService } from '../core/analyticsService.ts'
import { Environment } from '../core/environmentService.ts'
import { FEATURE_FLAGS, FeatureService } from '../core/featureService.ts'
import { PathService } from '../paths/pathService.ts'
import { RelaxService } from '../relax/relaxService.ts'
import { NavigationService } from './navigationService.ts'
import { RouterService } from './routerService.ts'
import { ShellService } from './shellService.ts'

interface Suggestion {
  id?: number | string
  activity?: number | string
}

/** Opens a tool, an exercise or a community that a card, a tile or a link names. */
export class ToolShortcutsService extends Service {
  private readonly preferences = service(PreferencesService)
  private readonly suggestions = service(SuggestionsService)
  private readonly analytics = service(AnalyticsService)
  private readonly environment = service(Environment)
  private readonly features = service(FeatureService)
  private readonly homework = service(HomeworkService)
  private readonly navigation = service(NavigationService)
  private readonly paths = service(PathService)
  private readonly relax = service(RelaxService)
  private readonly router = service(RouterService)
  private readonly shell = service(ShellService)
  private readonly skills = service(SkillsService)

  /** What could help after a mood: an activity for each tool, and the next one of a journey. */
  getSuggestedActivities(todaysActions: DayAction[], lastMoodEntry: string) {
    const suggested = this.suggestions.setEnergyLevel(todaysActions, lastMoodEntry)
    // The newest journey homework decides which activity is next. Without a next one, `day` stays
    // falsy and no journey is suggested.
    const next = this.paths.getNextPathActivity(this.homework.getNewestJourneyHomework())
    const day = next && this.paths.getPathDayById(next.pathDayId)
    // The day has to be found because its name labels the card, and the journeys feature has to be
    // on.
    if (day && this.features.isAnyFeatureEnabled(FEATURE_FLAGS.TOOLS_GUIDED_JOURNEYS))
      suggested.journeys = { ...next, journeyName: day.name }
    return suggested
  }

  /**
   * Names are compared one by one, so an unknown one does nothing. `params` reach relax, thoughts,
   * goals and habits, but not mood or hope.
   */
  goToActivity(activity: string, params?: Params) {
    if (activity === 'mood') void this.router.go('app.habits-Mood', { habitId: 1 })
    if (activity === 'relax') this.navigation.goToRelax(params)
    if (activity === 'thoughts') this.navigation.goToThoughts(params)
    if (activity === 'goals') this.navigation.goToGoals(params)
    if (activity === 'habits') this.navigation.goToHabits(params)
    if (activity === 'hope') void this.shell.goToPersonalFeed()
  }

  /** From another tab, by way of Home: the way back then leads there. */
  navigateToActivity(activity: string, params?: Params) {
    return this.router.go('app.home').then(
      () => this.goToActivity(activity, params),
      // The member has gone elsewhere meanwhile.
      () => {},
    )
  }

  /** The set-up screen of a relaxation exercise, with what it needs for the way back. */
  goToSpecificRelax(suggested: Suggestion, backParams?: Params, backStateParams?: Params) {
    // `activity` wins over `id`: `{ id: 3, activity: 40 }` looks up the exercise of activity 40.
    const activityId = suggested.activity ?? suggested.id
    this.skills.setSuggestedActivityId(activityId)
    const meditationId = this.relax.getExerciseObjectByActivityId(activityId)?.meditationId
    // `backStateParams` travel only together with `backParams`. `meditationId` comes last, so that
    // a key of the same name in `backParams` can't replace it.
    void this.router.go('app.relax-activityConfig', {
      ...backParams,
      ...(backParams && backStateParams && { backStateParams }),
      meditationId,
    })
  }

  goToSuggestedRelax(suggested: Suggestion, backParams?: Params) {
    this.analytics.eventTrack('suggestionClicked', { category: 'relax' })
    this.goToSpecificRelax(suggested, backParams)
  }

  goToSuggestedPath({ pathId, pathDayId }: { pathId: number; pathDayId: number }) {
    // The day's id changes its name to `dayId` on the way. `backState` is read before the router
    // moves, so it names the screen that the member is leaving.
    void this.router.go('app.path-day', { pathId, dayId: pathDayId, backState: this.router.current?.name })
  }

  /**
   * The id for relax depends on the environment, the others are the same everywhere. A name
   * outside the table gives `undefined` and opens nothing.
   */
  goToCommunity(name: string) {
    const relax = this.environment.isDevelopment() ? 18 : 711
    const id = { relax, health: 6, goals: 3, quotes: 2, gratitude: 4 }[name]
    if (id) this.goToCommunityById(id)
  }

  goToCommunityById(id: number | string) {
    const params = { groupId: Number(id), order: 'hotness' }
    // Links may name anything.
    if (Number.isNaN(params.groupId)) return
    // The rules screen gets the same `groupId` and `order` as the posts would, so the chosen
    // community isn't lost on this detour.
    if (this.preferences.shouldShowCommunityRules())
      void this.router.go('app.communities-help', { intro: true, ...params })
    else void this.router.go('app.communities-posts', params)
  }
}
