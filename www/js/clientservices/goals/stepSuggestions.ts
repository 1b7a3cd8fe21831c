// Heavy: import this file only from screens that load later.
import { service } from '../../foundation/reactive.ts'
import type { Texts } from '../../texts.ts'
import { LanguagesService } from '../core/languagesService.ts'

/** In all languages, so that nobody has to wait for the network. */
const files = import.meta.glob<Texts>('../../../i18n/goalSteps/*.json', { eager: true, import: 'default' })

/** By category: how the keys of its suggestions begin, and how many there are. */
const CATEGORIES = {
  GOAL_LIST_CATEGORY_WORK_SCHOOL: ['GOAL_LIST_WORK_SCHOOL', 13],
  GOAL_LIST_CATEGORY_FRIENDS_FAMILY: ['GOAL_LIST_FRIENDS_FAMILY', 7],
  GOAL_LIST_CATEGORY_ROMANCE: ['GOAL_LIST_ROMANCE', 7],
  GOAL_LIST_CATEGORY_STRANGERS: ['GOAL_LIST_STRANGERS', 7],
  GOAL_LIST_CATEGORY_EATING: ['GOAL_LIST_EATING', 10],
  GOAL_LIST_CATEGORY_DESTINATIONS: ['GOAL_LIST_DESTINATIONS', 26],
  // These keys have no second R.
  GOAL_LIST_CATEGORY_PERFORMING: ['GOAL_LIST_PERFOMING', 11],
  GOAL_LIST_CATEGORY_TRANSPORTATION: ['GOAL_LIST_TRANSPORTATION', 10],
  GOAL_LIST_CATEGORY_RELAX: ['GOAL_LIST_RELAX', 17],
  GOAL_LIST_CATEGORY_WILDCARDS: ['GOAL_LIST_WILDCARDS', 17],
  GOAL_LIST_CATEGORY_LIFE_STEPS: ['GOAL_LIST_LIFE_STEPS', 16],
  GOAL_LIST_CATEGORY_PLEASANT_ACTIVITIES: ['GOAL_LIST_PLEASANT_ACTIVITIES', 16],
} as const

export const getCategoryOrder = () => Object.keys(CATEGORIES)

/** In the order of the categories. */
export const getSubGoalKeys = () =>
  Object.values(CATEGORIES).map(([prefix, count]) =>
    Array.from({ length: count }, (_, index) => `${prefix}_${index + 1}`),
  )

export interface SuggestionGroup {
  title: string
  items: string[]
  shouldExpand: boolean
}

/** All suggestions in the language of the app. */
export function suggestionGroups(): SuggestionGroup[] {
  const texts = files[`../../../i18n/goalSteps/${service(LanguagesService).textsInForce ?? 'en'}.json`]!
  const keys = getSubGoalKeys()
  return getCategoryOrder().map((category, index) => ({
    title: texts[category]!,
    items: keys[index]!.map((key) => texts[key]!),
    shouldExpand: false,
  }))
}

/** Those that contain the words, in groups that are open. All of them when there are no words. */
export function suggestionsWith(words: string, groups: SuggestionGroup[]): SuggestionGroup[] {
  if (!words) return groups
  const wanted = searched(words)
  return groups
    .map(({ title, items }) => ({
      title,
      items: items.filter((item) => searched(item).includes(wanted)),
      shouldExpand: true,
    }))
    .filter(({ items }) => items.length > 0)
}

/** Keyboards have another apostrophe than printed texts. */
const searched = (text: string) => text.toLowerCase().replaceAll('’', "'")
