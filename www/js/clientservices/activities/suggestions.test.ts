/*
 * Runs the suggestions service in a started app with a signed-in member and checks what it picks,
 * drops, replaces and stores. Math.random is held at 0, so each pick is the first entry that fits
 * and the order of the mood tables decides the expected values. The tests steer between new and
 * held picks by setting the two times in plainStore directly.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { FeatureService } from '../core/featureService.ts'
import type { Meditation } from '../relax/meditation.ts'
import { ActivityCatalogue } from './activityCatalogue.ts'
import type { DayAction } from './dayAction.ts'
import { SkillsService } from './skillsService.ts'
import { SuggestionsService } from './suggestionsService.ts'

/** Always the first of those that fit. */
const pickFirst = () => vi.spyOn(Math, 'random').mockReturnValue(0)

beforeEach(async () => {
  newPhone()
  await startApp()
  await signIn()
  pickFirst()
})

const suggestions = () => service(SuggestionsService)
/**
 * Reads what was saved, which can differ from what setEnergyLevel returned.
 */
const stored = () => JSON.parse(plainStore.get('suggested_activities')!)
const done = (...names: string[]): DayAction[] =>
  names.map((name) => ({
    ...{ actionClass: 'any', actionTimestamp: new Date() },
    data: { recordedAt: '', activityId: service(ActivityCatalogue).getIdForActivity(name) },
  }))
/**
 * Ratings of the class health, the only class whose habits the service counts as rated.
 */
const rated = (...habitIds: number[]): DayAction[] =>
  habitIds.map((habitId) => ({
    ...{ actionClass: 'health', actionTimestamp: new Date() },
    data: { habitId, habitValueId: 1, experiencedAt: 0, recordedAt: 0 },
  }))

it('suggests one activity for each tool by the mood, and picks anew only after another rating', () => {
  expect(suggestions().setEnergyLevel([], 'Not Good')).toEqual({
    relax: { id: 'COMPLETED_CALM_BREATHE' },
    habits: { id: 2, display: 'SUGGESTED_ACTIVITY_SLEEP' },
    thoughts: { id: 'COMPLETED_ABC_THOUGHT_RECORD' },
    goals: { display: 'SUGGESTED_ACTIVITY_SOCIAL_GOALS' },
    hope: { id: 'ADD_PICTURE_TO_HOPE_FEED' },
  })
  // With equal times the rating is not newer, so the held picks stay and the mood '?' is not
  // looked at.
  plainStore.set('recent_mood_time', plainStore.get('suggestions_time')!)
  expect(suggestions().setEnergyLevel([], '?').habits?.id).toBe(2)
  // One millisecond later is enough for new picks. '?' is no known mood and falls back to great,
  // whose habits are 3, 10, 9 and 4; with 3 and 10 rated, 9 is next.
  plainStore.set('recent_mood_time', String(Number(plainStore.get('suggestions_time')) + 1))
  expect(suggestions().setEnergyLevel(rated(3, 10), '?').habits?.id).toBe(9)
  plainStore.set('recent_mood_time', String(Date.now() + 1))
  // The habits for Not Good are 2, 13 and 4. All are rated, so the tool gets no suggestion.
  expect(suggestions().setEnergyLevel(rated(2, 4, 13), 'Not Good').habits).toBeUndefined()
})

it('leaves out what is done, and puts something else in its place once', async () => {
  suggestions().setEnergyLevel([], 'Okay')
  // The first pick for Okay is done, so the next entry of the same table takes its place and is
  // saved.
  expect(suggestions().setEnergyLevel(done('COMPLETED_TRAPS_THOUGHT_RECORD'), 'Okay').thoughts?.id).toBe(
    'COMPLETED_RETHINK',
  )
  expect(stored().thoughts.id).toBe('COMPLETED_RETHINK')
  // The table is gone after the first pass, so nothing replaces COMPLETED_RETHINK. Without a
  // replacement nothing is saved either, and the store still names it.
  expect(suggestions().setEnergyLevel(done('COMPLETED_RETHINK'), 'Okay').thoughts).toBeUndefined()
  expect(stored().thoughts.id).toBe('COMPLETED_RETHINK')

  const step: DayAction = { actionClass: 'goals', actionTimestamp: new Date(0) }
  const picks = service(SuggestionsService).setEnergyLevel(
    [step, ...rated(13), ...done('ADD_POST_TO_HOPE_FEED')],
    'Okay',
  )
  // The goal step removes goals, the rating of 13 removes the hobby, and a post of another kind
  // than the suggested picture still removes hope. COMPLETED_RETHINK is not among these actions,
  // so thoughts returns from the store.
  expect(Object.keys(picks)).toEqual(['relax', 'thoughts'])
})

it('drops what the server has switched off from the second time on', () => {
  service(FeatureService).initialize({ featureContext: { activeToolsRelax: false } })
  // New picks are returned without a look at the flags; the second call goes through the held
  // picks, where the flags are applied.
  expect(suggestions().setEnergyLevel([], 'Bad').relax).toBeDefined()
  expect(suggestions().setEnergyLevel([], 'Bad').relax).toBeUndefined()
})

it('suggests only exercises that can be opened', () => {
  service(ActivityCatalogue).setMeditationActivities([
    { id: 1, title: 'Loosen', activity: { id: 102, activity: 'COMPLETED_MUSCLE_RELAXATION' } } as Meditation,
  ])
  // The last entry for Bad is the only one that the catalogue has, so it is chosen although random
  // is 0.
  expect(suggestions().setEnergyLevel([], 'Bad').relax).toEqual({ id: 'COMPLETED_MUSCLE_RELAXATION' })
})

it('shows suggestions for an hour after a mood', () => {
  expect(suggestions().shouldShowSuggestions()).toBe(false)
  const skills = service(SkillsService)
  const mood = (minutes: number) => [
    { actionClass: 'mood', actionTimestamp: new Date(Date.now() - minutes * 60_000) },
  ]
  skills.todaysActions = mood(59.9)
  expect(suggestions().shouldShowSuggestions()).toBe(true)
  // Exactly an hour is already too old, since the age must be below it.
  skills.todaysActions = mood(60)
  expect(suggestions().shouldShowSuggestions()).toBe(false)
})
