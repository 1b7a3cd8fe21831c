import { beforeEach, expect, it, vi } from 'vitest'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { RelaxService } from '../relax/relaxService.ts'
import { ActivityCatalogue } from './activityCatalogue.ts'

const breathing = { id: 7, title: 'Deep breathing', activity: { id: 12, activity: 'COMPLETED_BREATHING' } }

beforeEach(forgetServices)

it('finds what counts as an activity by name and id', () => {
  const catalogue = service(ActivityCatalogue)
  expect(catalogue.getActivityById(35)?.name).toBe('SHARED_REPORT')
  expect(catalogue.getActivityById(undefined)).toBeUndefined()
  expect(catalogue.getIdForActivity('COMPLETED_RETHINK')).toBe(4)
  const names = ['COLLECTION_VIEWED', 'COLLECTION', 'COMPLETED_JOURNAL', 'NOTHING']
  expect(names.map((name) => catalogue.getCategoryForActivity(name))).toEqual([
    'collection',
    undefined,
    'thoughts',
    undefined,
  ])
})

it('counts the exercises of the server as activities once they are there', () => {
  const catalogue = service(ActivityCatalogue)
  const run = vi.fn()
  catalogue.onceMeditationActivitiesSet(run)
  expect(run).not.toHaveBeenCalled()

  catalogue.setMeditationActivities([breathing, { id: 8, title: 'Without an activity' }])
  catalogue.setMeditationActivities([{ ...breathing, title: 'Breathing' }])

  expect(run).toHaveBeenCalledTimes(1)
  expect(catalogue.getDisplayForActivity('COMPLETED_BREATHING')).toBe('Breathing')
  const relax = service(RelaxService)
  expect(relax.getActivities()).toHaveLength(1)
  expect(relax.getExerciseObjectByMeditationId('7')).toEqual(catalogue.getActivityById(12))
})
