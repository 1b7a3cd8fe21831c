import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import type { MadeMember } from '../../../../server/testing/newMember.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { FeedService } from '../../clientservices/home/feedService.ts'
import { retrieveUserContext } from '../../clientservices/memberSession/retrieveUserContext.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { TabsService } from '../../clientservices/shell/tabsService.ts'
import { forgetBackActions, pressBackButton } from '../../foundation/backButton.ts'
import { broadcast } from '../../foundation/events.ts'
import { buildIn, SCREENS } from '../../foundation/layers.ts'
import { service } from '../../foundation/reactive.ts'
import { HabitsMoodCtrl } from '../habits/habitsMoodCtrl.ts'
import { HomeCtrl } from './homeCtrl.ts'

const server = await startTestServer()
afterAll(server.close)

let member: MadeMember
let home: HomeCtrl
let sight: { isShown: boolean }
const settled = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(async () => {
  forgetBackActions()
  member = await server.newMember()
  await openApp(server, member)
  sight = reactive({ isShown: true })
  home = buildIn(SCREENS, () => new HomeCtrl({ name: 'app.home', params: {}, data: {} }), sight)
  home.beforeEnter()
})

it('asks for the mood without tabs, answers it, and is done for the day', async () => {
  expect([home.view, service(TabsService).hideTabOverride]).toEqual(['mood', true])
  home.rating!.valueIndex = 1
  home.submitMoodData()
  await vi.waitUntil(() => home.view === 'feed')
  expect([home.answeredMood, service(TabsService).hideTabOverride]).toEqual([1, false])
  expect(home.rating!.getInteracted()).toBe(false)
  expect(home.hasRatedMood).toBe(true)

  home.beforeLeave()
  home.left()
  home.beforeEnter()
  expect([home.view, home.answeredMood]).toEqual(['feed', undefined])
})

it('asks for the mood also where the server has no cards', () => {
  service(FeedService).setFeedContext({})
  home.end()
  home = new HomeCtrl({ name: 'app.home', params: {}, data: {} })
  home.beforeEnter()
  expect([home.view, home.isFeedComing]).toEqual(['mood', false])
})

it('takes no rating out of the hand, whatever the server sends; the back button asks first', async () => {
  const { rating } = home
  Object.assign(rating!, { valueIndex: 4, habitNotes: 'It all began' })
  await settled()
  const mood = service(HabitsService).getAccountHabitById(1)!
  await server.post(
    '/habits/multiRecord',
    [{ habitId: 1, habitValueId: mood.habitValues[0]!.id }],
    member.session,
  )
  await retrieveUserContext()
  expect([home.view, home.rating]).toEqual(['mood', rating])

  const confirm = vi.spyOn(service(OverlayService), 'showConfirm').mockResolvedValue(false)
  const state = () => [service(ShellService).isEditingMood, pressBackButton()]
  expect(state()).toEqual([true, true])
  await settled()
  sight.isShown = false
  expect(state()).toEqual([false, false])
  sight.isShown = true
  expect(state()).toEqual([true, true])
  expect(confirm).toHaveBeenCalledTimes(2)
  expect(home.rating).toBe(rating)

  // Today is rated meanwhile: there is nothing to ask again.
  await settled()
  confirm.mockResolvedValue(true)
  await rating!.cancel()
  expect(home.view).toBe('feed')
})

it('asks anew in the morning, and leads to what was told in the evening and not saved', async () => {
  Object.assign(home.rating!, { valueIndex: 4, habitNotes: 'It all began' })
  await settled()
  expect(home.unsavedMoodDate).toBeUndefined()
  const told = service(Drafts).get('mood')!
  const chosenAt = told.chosenAt - 24 * 60 * 60 * 1000
  service(Drafts).keep('mood', { ...told, chosenAt })
  broadcast('event:appResumed')
  expect(home.rating!.getInteracted()).toBe(false)
  home.goOnWithUnsavedMood()
  await service(RouterService).settled
  const { rating } = new HabitsMoodCtrl(service(RouterService).current!)
  expect(rating).toMatchObject({ habitNotes: 'It all began', experiencedDate: new Date(chosenAt) })
  // The phone may also end the app over an earlier hour of the day.
  const thisMorning = new Date().setHours(0, 0, 0, 0)
  rating!.experiencedDate = new Date(thisMorning)
  await settled()
  expect(home.unsavedMoodTime).toBe(thisMorning)
  // After a flight to the west, that was yesterday evening.
  const dayOf = (time: number) => service(GeneralService).getDayString(time)
  service(Drafts).keep(`mood ${dayOf(thisMorning)}`, { ...told, chosenAt: thisMorning - 60_000 })
  expect(dayOf(home.unsavedMoodTime!)).toBe(dayOf(thisMorning))
})
