import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import english from '../../../i18n/en.json'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import type { HabitSubValue } from '../../clientservices/habits/habit.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { createModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { setTexts } from '../../texts.ts'
import { FeelingsModalCtrl } from './feelingsModalCtrl.ts'

const server = await startTestServer()
afterAll(server.close)

let modal: FeelingsModalCtrl
const chosen = () => modal.selected.map(({ valueString }) => valueString)
const opened = () => modal.groups.filter(({ isOpen }) => isOpen).map(({ title }) => title)

beforeEach(async () => {
  const member = await server.newMember()
  await openApp(server, member)
  setTexts(english)
  modal = new FeelingsModalCtrl(createModalInstance<HabitSubValue[], void>([], () => {}))
  await server.nextReply('/habits/createSubValue', member, { status: 500 })
})

it('adds feelings one by one and takes them back; a word that cannot be kept is not lost', async () => {
  const alert = vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue()
  modal.search(' Zesty ')
  expect([modal.isNewFeeling, modal.groups]).toEqual([true, []])
  await modal.choose(modal.searched)
  expect([chosen(), modal.searched, alert.mock.calls.length]).toEqual([[], ' Zesty ', 1])
  const saving = modal.choose(modal.searched)
  // Typed while the word is on its way.
  modal.search('calm')
  await saving
  expect([modal.searched, opened()]).toEqual(['calm', ['Peaceful']])
  await modal.choose('Calm')
  expect([chosen(), modal.searched, opened()]).toEqual([['Zesty', 'Calm'], '', ['Peaceful']])
  expect(modal.groups[1]!.feelings).not.toContain('Calm')

  await modal.choose('Calm')
  expect(modal.error).toBe('CUSTOM_FELING_EXISTING_ERROR')
  modal.search('zesty')
  expect([modal.error, modal.isNewFeeling]).toEqual([undefined, false])
  await modal.choose('  ')
  expect(modal.error).toBe('CUSTOM_FEELING_LENGTH_ERROR')
  modal.remove(modal.selected[0]!)
  expect(chosen()).toEqual(['Calm'])
})

it('tells the analytics no word of the member’s own', async () => {
  const count = vi.spyOn(service(AnalyticsService), 'eventTrack')
  modal.selected.push(
    { id: 1, valueString: 'Calm', display: 'Calm' },
    { id: 2, valueString: 'Mum', display: 'Mum' },
  )
  for (const feeling of [...modal.selected]) modal.remove(feeling)
  expect(count.mock.calls.map(([, { label }]) => label)).toEqual(['Calm', undefined])
})
