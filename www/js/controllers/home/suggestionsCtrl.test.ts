/*
 * Checks the suggestion tiles and where each one leads, with the real services and router. Every
 * test starts from fresh services on Home with one suggestion for each tool, so order, target
 * state and marked activity can be compared directly.
 */
import { beforeEach, expect, it } from 'vitest'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import type { Tool } from '../../clientservices/activities/suggestions.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { SuggestionsCtrl } from './suggestionsCtrl.ts'

const router = () => service(RouterService)
let suggestions: SuggestionsCtrl

beforeEach(async () => {
  forgetServices()
  forgetListeners()
  // Must come before any click: the way back is taken from the current state, and the rows expect
  // 'app.home'.
  await router().go('app.home')
  suggestions = new SuggestionsCtrl()
  suggestions.suggestedActivities = {
    hope: { id: 'ADD_PICTURE_TO_HOPE_FEED' },
    goals: { display: 'SET_A_DAILY_CHALLENGE' },
    habits: { id: 3, display: 'SUGGESTED_ACTIVITY_GO_FOR_A_WALK' },
    thoughts: { id: 'COMPLETED_RETHINK' },
    relax: { id: 'COMPLETED_BREATHING' },
    journeys: { pathId: 5, pathDayId: 501, journeyName: 'A first pause' },
  }
})

it('shows one tile a tool, always in the same order', () => {
  // Relax has an empty class, so its line would end in a space without `trim`. The data begins
  // with hope, which shows that the order does not come from there.
  expect(suggestions.tiles.map(({ tool, activityClass }) => `${tool} ${activityClass}`.trim())).toEqual([
    ...['journeys journeys', 'relax', 'habits suggested-activity-go-for-a-walk'],
    ...['hope add-picture-to-hope-feed', 'thoughts completed-rethink', 'goals set-a-daily-challenge'],
  ])
})

// Where 'earlier' is expected, the tool must leave the mark alone. Goals has no id, which clears
// it to null.
it.each<[Tool, state: string, marked: unknown, params: object]>([
  ['journeys', 'app.path-day', 'earlier', { pathId: 5, dayId: 501, backState: 'app.home' }],
  ['relax', 'app.relax-activityConfig', 'COMPLETED_BREATHING', { backState: 'app.home' }],
  ['habits', 'app.habits', 3, { backState: 'app.home' }],
  ['hope', 'app.feed', 'earlier', { backState: 'app.home' }],
  ['thoughts', 'app.thoughts-list', 'COMPLETED_RETHINK', { backState: 'app.home' }],
  ['goals', 'app.goals', null, { backState: 'app.home' }],
])('%s leads to its tool and back', async (tool, state, marked, params) => {
  service(SkillsService).setSuggestedActivityId('earlier')
  suggestions.goToSuggestion(tool)
  // The click does not hand back the navigation, so the router is awaited instead.
  await router().settled
  expect(router().current).toMatchObject({ name: state, params })
  expect(service(SkillsService).getSuggestedActivityId()).toBe(marked)
})
