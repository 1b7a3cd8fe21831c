/*
 * Builds the tiles for what is suggested after a mood and opens the tool behind each. The screen
 * sets the suggestions; the service's list of tools gives the order, and a tool without a
 * suggestion gets no tile. Journeys have a shape of their own, told apart by their `pathId`, so
 * class, text and picture each treat them separately.
 */
import { ActivityCatalogue } from '../../clientservices/activities/activityCatalogue.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import type {
  SuggestedActivities,
  SuggestedActivity,
  Tool,
} from '../../clientservices/activities/suggestions.ts'
import { SuggestionsService } from '../../clientservices/activities/suggestionsService.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { ToolShortcutsService } from '../../clientservices/shell/toolShortcutsService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { keyOrText, t, type TextKey } from '../../texts.ts'
import { suggestionPicture } from './suggestionPictures.ts'

type Suggestion = SuggestedActivity | NonNullable<SuggestedActivities['journeys']>

const LABELS: Record<Tool, TextKey> = {
  journeys: 'JOURNEY',
  relax: 'RELAX_ACTIVITY',
  habits: 'HEALTH',
  hope: 'HOPE',
  thoughts: 'THOUGHTS_ACTIVITY',
  goals: 'GOALS',
}

/** What could help after a mood: one tile for each tool. Without suggestions it asks for the mood. */
export class SuggestionsCtrl extends Controller {
  private readonly suggestions = service(SuggestionsService)
  private readonly catalogue = service(ActivityCatalogue)
  private readonly analytics = service(AnalyticsService)
  private readonly navigation = service(NavigationService)
  private readonly paths = service(PathService)
  private readonly shell = service(ShellService)
  private readonly shortcuts = service(ToolShortcutsService)
  private readonly skills = service(SkillsService)
  /** Set by the screen that shows them. */
  suggestedActivities: SuggestedActivities | undefined

  get tiles() {
    // Before the screen has set anything this yields no tiles, not an error.
    const suggested = this.suggestedActivities ?? {}
    return this.suggestions.getTools().flatMap((tool) => {
      const activity = suggested[tool]
      if (!activity) return []
      const activityClass = this.getActivityClass(activity, tool)
      return {
        tool,
        activityClass,
        label: t(LABELS[tool]),
        text: this.getSuggestedActivityText(activity),
        imageUrl: this.getPicture(activity) ?? suggestionPicture(tool, activityClass),
      }
    })
  }

  launchMoodPopup() {
    void this.navigation.navigate('app.home-Mood')
  }

  /**
   * Journeys and relax are handed to the shortcuts and return before the tracking here. The other
   * four are tracked, and all of them but hope then mark the suggested activity, so that the mark
   * is set before the tool opens.
   */
  goToSuggestion(tool: Tool) {
    const { journeys, ...activities } = this.suggestedActivities ?? {}
    if (tool === 'journeys') return journeys && this.shortcuts.goToSuggestedPath(journeys)
    // A tool without a suggestion still opens, just without an id.
    const activity = activities[tool] ?? {}
    const back = { backState: this.navigation.getCurrentState()?.name }
    if (tool === 'relax') return this.shortcuts.goToSuggestedRelax(activity, back)

    this.analytics.eventTrack('suggestionClicked', { category: tool })
    // Returns before the marking, so an activity marked earlier stays marked.
    if (tool === 'hope') return void this.shell.goToPersonalFeed(undefined, undefined, back.backState)
    // A goal has no id: nothing is marked then.
    this.skills.setSuggestedActivityId(activity.id)
    if (tool === 'habits') this.navigation.goToHabits(back)
    if (tool === 'thoughts') this.navigation.goToThoughts(back)
    if (tool === 'goals') this.navigation.goToGoals(back)
  }

  private getActivityClass(activity: Suggestion, tool: Tool) {
    if (tool === 'relax') return ''
    if ('pathId' in activity) return 'journeys'
    // The display wins over the id. 'SUGGESTED_ACTIVITY_SLEEP' becomes 'suggested-activity-sleep',
    // which is also the key of its picture, so a change to this form must be made there too.
    return String(activity.display ?? activity.id)
      .toLowerCase()
      .replace(/[_ ]/g, '-')
  }

  private getSuggestedActivityText(activity: Suggestion) {
    if ('pathId' in activity) return activity.journeyName
    const { display, id } = activity
    // Without a display the catalogue names the activity. Ids can be numbers, hence the `String`.
    return display ? keyOrText(display) : this.catalogue.getDisplayForActivity(String(id))
  }

  private getPicture(activity: Suggestion) {
    if ('pathId' in activity) return this.paths.getPathDayImage(activity.pathDayId)
    // Undefined for an activity that the catalogue lacks or has no picture for; the tile then
    // falls back on `suggestionPicture`.
    return this.catalogue.activities[String(activity.id)]?.imageUrl
  }
}
