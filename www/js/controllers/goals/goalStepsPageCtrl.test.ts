import { expect, it, vi } from 'vitest'
import { allSteps } from '../../clientservices/goals/goal.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { CompleteModalService } from '../../clientservices/shell/completeModalService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { GoalStepsPageCtrl } from './goalStepsPageCtrl.ts'

it('leaves the rating of the next step open when the answer to the one before comes late', async () => {
  newPhone()
  await startApp()
  await switchNetwork(false)
  await signIn()
  const celebrate = vi.spyOn(service(CompleteModalService), 'openBriefly').mockResolvedValue()
  const goals = service(GoalsService)
  const id = (await goals.addGoal('Run', 'green'))!
  for (const title of ['Shoes', 'Park']) await goals.addSubGoal(id, title, '2027-03-05', 1)
  const router = service(RouterService)
  await router.go('app.goals-steps', { selectedGoal: goals.getGoal(id)! })
  const screen = new GoalStepsPageCtrl(router.current as never)
  const [shoes, park] = allSteps(goals.getAccountSubGoals())

  screen.openRating(shoes)
  const isRated = screen.onSubGoalRated(shoes!, 4)
  screen.closeRating()
  screen.openRating(park)
  expect(screen.isSavingRating).toBe(false)
  await isRated
  expect(screen).toMatchObject({ isRating: true, stepToRate: { title: 'Park' } })
  expect(celebrate).not.toHaveBeenCalled()
  await screen.onSubGoalRated(park!, 2)
  expect(screen.isRating).toBe(false)
  expect(celebrate).toHaveBeenCalledOnce()
})
