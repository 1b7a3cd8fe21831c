import { expect, type Page } from '@playwright/test'
import type { ThoughtContext } from '../../www/js/clientservices/thoughts/thought.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { followDevices } from '../support/devices.ts'
import { contextOf, newMember } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const press = (page: Page, name: string | RegExp) => button(page, name).click()

async function hear(page: Page, title: string) {
  await press(page, title)
  await press(page, `Play: ${title}`)
  await expect(button(page, `Pause: ${title}`)).toBeVisible()
  await expect(page.getByRole('slider', { name: title })).not.toHaveValue('0')
}

test('a journal that is spoken offline outlives the end of the app, is sent later and plays', async ({
  page,
  phone,
}) => {
  const member = await newMember({ preferences: { completed_rethink_intro: 'true' } })
  const liveDevices = await followDevices(page)
  await openWithSession(page, member)
  await atHome(page)
  await page.goto('/#/app/thoughts/list')
  await press(page, 'Journal.')
  await phone.setOnline(false)
  await page.getByText('Speak', { exact: true }).click()
  await press(page, 'Start')

  const time = page.getByRole('timer')
  await press(page, 'Record')
  await expect(time).toHaveText(/^00:0[2-9]/)
  expect(await liveDevices()).toEqual(['audio'])
  await press(page, 'Pause the recording')
  await expect(button(page, 'Record')).toBeVisible()
  expect(await liveDevices()).toEqual([])
  await press(page, 'Record')
  expect(await accessibilityFaults(page)).toEqual([])
  await expect(time).toHaveText(/^00:(0[4-9]|[1-5])/)
  // The way back asks first, and nobody listens meanwhile.
  await phone.pressBack()
  await press(page, 'Stay here')
  await expect(button(page, 'Record')).toBeVisible()
  // A busy machine is late to stop.
  const duration = Number((await time.textContent())!.slice(3))
  await press(page, 'Finish')
  await expect(page).toHaveURL(/home$/)

  await page.goto('/#/app/thoughts/list')
  await hear(page, 'Journal 1')
  expect(await accessibilityFaults(page)).toEqual([])
  // Nobody else can hear it.
  expect([...phone.files.values()].filter((file) => file.includes('webm'))).toEqual([])
  expect(phone.files.size).toBeGreaterThan(0)
  await phone.hasStored()
  await phone.killApp()
  await phone.setOnline(true)
  const kept = async () => {
    const { thoughts } = (await contextOf(member)).thoughtContext as ThoughtContext
    return thoughts.map(({ recordings }) => recordings.journal)
  }
  await expect.poll(() => kept()).toEqual([])

  const next = await phone.startApp()
  await atHome(next)
  await expect.poll(kept).toMatchObject([{ title: 'journal1.amr', duration }])
  await phone.hasNotedAsSent('offlineThoughts')
  const last = await phone.startApp()
  await atHome(last)
  // The server has it now, and the phone its room back.
  await expect.poll(() => [...phone.files.keys()]).toEqual([])
  await last.goto('/#/app/thoughts/list')
  await hear(last, 'Journal 1')
})
