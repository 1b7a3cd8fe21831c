import { expect, it, vi } from 'vitest'
import { catalogue } from '../../../../server/habits/catalogue.ts'
import { SLEEP_HABIT_ID } from '../../clientservices/habits/habit.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, securely, signIn, startApp } from '../../testing/runningApp.ts'
import { HabitsTypeCtrl } from './habitsTypeCtrl.ts'

const open = (experiencedDate = Date.now()) =>
  new HabitsTypeCtrl({
    name: 'app.habits-generic',
    params: { habitId: SLEEP_HABIT_ID, experiencedDate },
    data: {},
  })

it('has the note of a habit again after the end of the app, on its day and until it is given up', async () => {
  newPhone()
  for (const isRestart of [false, true]) {
    await startApp()
    await signIn()
    service(HabitsService).setHabitContext({ habitValues: catalogue })
    const screen = open()
    expect(screen.rating!.habitNotes).toBe(isRestart ? 'Woke at four' : '')
    expect(open(Date.now() - 24 * 60 * 60 * 1000).rating!.habitNotes).toBe('')
    if (isRestart) screen.goBack()
    else Object.assign(screen.rating!, { valueIndex: 2, habitNotes: 'Woke at four' })
    await vi.waitUntil(() => securely.get('offlineDrafts')?.includes('Woke at four') !== isRestart)
  }
  expect(open().rating!.getInteracted()).toBe(false)
})
