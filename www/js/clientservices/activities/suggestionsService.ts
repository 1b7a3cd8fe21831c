/*
 * Chooses suggestions from the table of the member's mood and keeps them in plainStore, together
 * with the time of choosing. setEnergyLevel compares that time with the last mood rating: a newer
 * rating leads to new picks, otherwise the stored ones are read and thinned out by what was done
 * today. The table of the latest picks stays in memory for one such pass, to supply replacements.
 */
import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { FEATURE_FLAGS, FeatureService } from '../core/featureService.ts'
import { MemberService } from '../core/memberService.ts'
import { parsedRecord } from '../core/storedRecord.ts'
import { ActivityCatalogue } from './activityCatalogue.ts'
import type { DayAction } from './dayAction.ts'
import { SkillsService } from './skillsService.ts'
import { TOOLS, type SuggestedActivities, type SuggestedActivity, type Tool } from './suggestions.ts'
import { moodLevelOf, suggestionsByMood, type SuggestionTable } from './suggestionsByMood.ts'

const HOUR = 60 * 60 * 1000
const SET = 'suggested_activities'
const SET_TIME = 'suggestions_time'
/** When the member has last rated their mood. */
const MOOD_TIME = 'recent_mood_time'

type Category = keyof SuggestionTable
/**
 * Journeys are missing here, so this service neither picks nor removes a suggestion for them.
 */
const CATEGORIES: Category[] = ['relax', 'habits', 'thoughts', 'goals', 'hope']
const flags = {
  relax: FEATURE_FLAGS.TOOLS_RELAX,
  habits: FEATURE_FLAGS.TOOLS_HEALTH,
  thoughts: FEATURE_FLAGS.TOOLS_THOUGHTS,
  goals: FEATURE_FLAGS.TOOLS_GOALS,
  hope: FEATURE_FLAGS.TOOLS_HOPE,
}

/** One activity for each tool, picked for the member's mood. */
export class SuggestionsService extends MemberService {
  private readonly catalogue = service(ActivityCatalogue)
  private readonly features = service(FeatureService)
  suggestedActivities: SuggestedActivities = this.held('suggestedActivities', () => ({}))
  /** What the latest picks were chosen from, until some of them have been replaced. */
  private table: SuggestionTable | undefined

  /** Picks anew after each rating of the mood; until the next one, what has been done is left out. */
  setEnergyLevel(todaysActions: DayAction[], lastMoodEntry: string) {
    // A missing time becomes NaN, and every comparison with NaN is false. The stored picks are
    // then tried first, and new ones are made if there are none.
    const [picked, rated] = ([SET_TIME, MOOD_TIME] as const).map((key) => Number(plainStore.get(key) ?? NaN))
    const held = rated! > picked! ? undefined : parsedRecord<SuggestedActivities>(SET, plainStore.get(SET))
    this.suggestedActivities = held
      ? this.withoutCompleted(held, todaysActions)
      : this.pickFor(lastMoodEntry, todaysActions)
    return this.suggestedActivities
  }

  getSuggestedActivities() {
    return this.suggestedActivities
  }

  /** The order in which Home lists the tools. */
  getTools(): readonly Tool[] {
    return TOOLS
  }

  /** Whether the newest mood of today is less than an hour old. */
  shouldShowSuggestions() {
    const mood = service(SkillsService).getLastMoodRatingObj()
    // Without a mood today the answer is false. Number() turns the time stamp into milliseconds
    // for the subtraction.
    return mood !== undefined && Date.now() - Number(mood.actionTimestamp) < HOUR
  }

  override logout() {
    super.logout()
    // Otherwise replacements after the next sign-in could come from the table of the member who
    // has left.
    this.table = undefined
  }

  private pickFor(mood: string, actions: DayAction[]) {
    const table = suggestionsByMood[moodLevelOf(mood)]
    // The spread makes a copy, so narrowing the exercises leaves the shared table of the mood
    // untouched.
    this.table = { ...table, relax: this.thoseThatOpen(table.relax) }
    const rated = ratedHabits(actions)
    const picks: SuggestedActivities = {}
    for (const category of CATEGORIES) {
      // Only habits are checked against today's actions here; finished activities are sorted out
      // on a later call.
      const isOpen = ({ id }: SuggestedActivity) => category !== 'habits' || !rated.includes(id)
      const pick = anyOf(this.table[category].filter(isOpen))
      // A tool with nothing left gets no key at all.
      if (pick) picks[category] = pick
    }
    plainStore.set(SET, JSON.stringify(picks))
    // Saved with the picks, because the next call measures the mood rating against it.
    plainStore.set(SET_TIME, String(Date.now()))
    return picks
  }

  /** The catalogue may lack some exercises. Before it has come, nothing is known of any. */
  private thoseThatOpen(exercises: SuggestedActivity[]) {
    const known = this.catalogue.getActivitiesByType('relax')
    return known.length > 0 ? exercises.filter(({ id }) => known.some(({ name }) => name === id)) : exercises
  }

  private withoutCompleted(picks: SuggestedActivities, actions: DayAction[]) {
    if (Object.keys(picks).length === 0) return picks
    const completed = this.completedIn(actions)
    const replacements: SuggestedActivities = {}
    for (const category of CATEGORIES) {
      const { id } = picks[category] ?? {}
      // Picks of goals have no id and those of habits have a number, while completed holds names.
      // This test therefore finds only relax, thoughts and hope; the others are handled after the
      // loop.
      if (!completed.includes(id)) continue
      delete picks[category]
      const replacement = anyOf(
        (this.table?.[category] ?? []).filter((entry) => !completed.includes(entry.id)),
      )
      if (replacement) replacements[category] = replacement
    }
    // Habits count as done through their rating, goals through any action of that class, and hope
    // through any hope post, not just the suggested one.
    if (picks.habits && ratedHabits(actions).includes(picks.habits.id)) delete picks.habits
    if (actions.some(({ actionClass }) => actionClass === 'goals')) delete picks.goals
    if (completed.some((name) => this.catalogue.isHopePost(this.catalogue.getIdForActivity(name))))
      delete picks.hope

    // Picks that were merely dropped are not saved as dropped. They are read again next time and
    // judged by the actions given then.
    if (Object.keys(replacements).length > 0) {
      Object.assign(picks, replacements)
      plainStore.set(SET, JSON.stringify(picks))
    }
    // Cleared after every pass, even if nothing was replaced, so replacements are possible only in
    // the first pass after new picks.
    this.table = undefined
    // Comes after saving, so a tool that is switched off stays in the store and can show again
    // once it is switched on, as long as these picks hold.
    for (const category of CATEGORIES) {
      if (!this.features.isAnyFeatureEnabled(flags[category])) delete picks[category]
    }
    return picks
  }

  /** Names of activities. */
  private completedIn(actions: DayAction[]): (SuggestedActivity['id'] | undefined)[] {
    // Ratings and actions without data have no activityId, and some ids may be unknown to the
    // catalogue; both add nothing to the list.
    return actions.flatMap(({ data }) => {
      const entry = data && 'activityId' in data ? this.catalogue.getActivityById(data.activityId) : undefined
      return entry ? entry.name : []
    })
  }
}

function ratedHabits(actions: DayAction[]) {
  // Ratings of another class, such as mood, do not count as a habit done.
  return actions.flatMap(({ actionClass, data }) =>
    actionClass === 'health' && data && 'habitId' in data ? data.habitId : [],
  ) as (SuggestedActivity['id'] | undefined)[]
}

function anyOf<T>(list: T[]): T | undefined {
  // Math.random stays below 1, so the index stays inside the list: with four entries, 0.74 gives
  // 2. An empty list gives undefined, which the callers take as no suggestion.
  return list[Math.floor(Math.random() * list.length)]
}
