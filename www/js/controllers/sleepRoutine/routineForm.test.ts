/*
 * Checks how the form sets the marks of the steps, notices changes and judges the title.
 */
import { expect, it } from 'vitest'
import { RoutineForm } from './routineForm.ts'

/**
 * Made anew each time, because the form writes into the routine it is given. Step 12 arrives
 * checked though inactive, to show that `active` decides.
 */
const newForm = () =>
  new RoutineForm({
    ...{ id: 1, title: 'Weekend', bedTime: '22:00', remindEarly: true },
    ...{ notificationTime: '21:30', notificationId: 7000 },
    categories: [
      {
        ...{ key: 'PREPARE_MYSELF', description: 'My evening' },
        steps: [
          { id: 11, key: 'LIMIT_BAD_HABITS', title: 'Go easy', active: true },
          { id: 12, key: 'MAKE_TODO_LIST', title: 'Tomorrow', active: false, checked: true },
        ],
      },
    ],
  })

it('marks exactly the active steps, and knows when a change is taken back', () => {
  const form = newForm()
  const { steps } = form.routine.categories[0]!
  expect(steps.map(({ checked }) => checked)).toEqual([true, false])
  expect(form.hasChanged).toBe(false)
  form.onRoutineStepsSelected(steps, [])
  expect(steps.map(({ active, checked }) => [active, checked])).toEqual([
    [false, false],
    [false, false],
  ])
  expect(form.hasChanged).toBe(true)
  form.onRoutineStepsSelected(steps, [steps[0]!])
  // Step 11 is selected again, so the reminder is now the only difference; setting it back leaves
  // none.
  form.routine.remindEarly = false
  expect(form.hasChanged).toBe(true)
  form.routine.remindEarly = true
  expect(form.hasChanged).toBe(false)
})

// The limit itself still passes: 40 characters are fine, 41 are not.
it.each([
  ['', 'ROUTINE_NAME_REQUIRED_ERROR'],
  ['a'.repeat(40), undefined],
  ['a'.repeat(41), 'ROUTINE_NAME_IS_TOO_LONG'],
])('says what is wrong with the title %j', (title, error) => {
  const form = newForm()
  form.routine.title = title
  expect(form.titleError).toBe(error)
})
