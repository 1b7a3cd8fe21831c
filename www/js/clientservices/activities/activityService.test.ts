import { beforeEach, expect, it, vi } from 'vitest'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { RelaxService } from '../relax/relaxService.ts'
import { ActivityService } from './activityService.ts'

const breathing = { id: 7, title: 'Deep breathing', activity: { id: 12, activity: 'COMPLETED_BREATHING' } }

beforeEach(forgetServices)

it('finds what counts as an activity by name and id', () => {
  const activities = service(ActivityService)
  expect(activities.getActivityById(35)?.name).toBe('SHARED_REPORT')
  expect(activities.getActivityById(undefined)).toBeUndefined()
  expect(activities.getIdForActivity('COMPLETED_RETHINK')).toBe(4)
  const names = ['COLLECTION_VIEWED', 'COLLECTION', 'COMPLETED_JOURNAL', 'NOTHING']
  expect(names.map((name) => activities.getCategoryForActivity(name))).toEqual([
    'collection',
    undefined,
    'thoughts',
    undefined,
  ])
})

it('counts the exercises of the server as activities once they are there', () => {
  const activities = service(ActivityService)
  const run = vi.fn()
  activities.onceMeditationActivitiesSet(run)
  expect(run).not.toHaveBeenCalled()

  activities.setMeditationActivities([breathing, { id: 8, title: 'Without an activity' }])
  activities.setMeditationActivities([{ ...breathing, title: 'Breathing' }])

  expect(run).toHaveBeenCalledTimes(1)
  expect(activities.getDisplayForActivity('COMPLETED_BREATHING')).toBe('Breathing')
  const relax = service(RelaxService)
  expect(relax.getActivities()).toHaveLength(1)
  expect(relax.getExerciseObjectByMeditationId('7')).toEqual(activities.getActivityById(12))
})
