/*
 * Checks what the Care team tab holds for a member: homework, documents, the coach's chat and
 * appointments. Each test has the server make a member with the data it needs, then follows rows
 * and cards to where they lead. In the first two tests the "New" mark shows whether something has
 * been opened. The second also hands the page to another member, who must find nothing of the
 * first, and the third moves the browser's clock itself.
 */
import { expect, type Page } from '@playwright/test'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { newMember, nextReply, server } from '../support/server.ts'
import { atHome, openWithSession, signOut } from '../support/session.ts'
import { test } from '../support/test.ts'

const known = ['relax', 'rethink', 'goals', 'habits', 'social']
/**
 * Marks the introductions as seen, so that none stands between a task and its tool. "relax", for
 * example, becomes completed_relax_intro: "true".
 */
const preferences = {
  ...Object.fromEntries(known.map((tool) => [`completed_${tool}_intro`, 'true'])),
  completed_journey_intro_5: 'true',
}

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()
/**
 * With exact, "Care team" does not match a longer heading that contains it. Playwright ignores the
 * option for a regular expression.
 */
const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { name, exact: true })
const openTab = (page: Page) => page.getByRole('tab', { name: /^Care team/ }).click()
/**
 * Asks the server directly with the member's session. The index counts from zero, and with fewer
 * than two documents reading the id throws, so the member has to be made with documents.
 */
async function idOfSecondDocument({ session }: MadeMember) {
  const reply = await fetch(`${server}/app/account/documents?new=false`, { headers: { Session: session } })
  return ((await reply.json()) as { id: number }[])[1]!.id
}

const task = (page: Page, text: string) => page.getByRole('listitem').filter({ hasText: text })

test('each task leads to its tool and is no longer new; a collection comes back done', async ({ page }) => {
  // Listed from the oldest to the newest, while the tab shows the newest first: Outdoors, seven
  // days old, is expected last and the collection of yesterday first. The journey with auxiliaryId
  // 99,999 is the one the app calls no longer available.
  const homework = [
    { activityCategory: 'HABITS', auxiliaryId: 8, daysAgo: 7 },
    { activityCategory: 'THOUGHTS', activityId: 4, daysAgo: 6 },
    { activityCategory: 'RELAX', daysAgo: 5 },
    { activityCategory: 'GOALS', daysAgo: 4 },
    { activityCategory: 'JOURNEY', auxiliaryId: 503, daysAgo: 3 },
    { activityCategory: 'JOURNEY', auxiliaryId: 99_999, daysAgo: 2 },
    { activityCategory: 'COLLECTION', activityId: 3, daysAgo: 1 },
  ] as const
  const member = await newMember({ preferences, careTeam: ['Ines'], homework: [...homework] })
  await openWithSession(page, member)
  await openTab(page)
  // Given a list, toHaveText wants exactly these rows in this order, so a missing or an extra task
  // fails here as well.
  await expect(page.getByRole('listitem').filter({ hasText: 'New' })).toHaveText([
    /Collection/,
    /no longer available/,
    /Noticing/,
    /Goals/,
    /Relax/,
    /Thought record/,
    /Outdoors/,
  ])
  expect(await accessibilityFaults(page)).toEqual([])

  // The place function has to wait for the tool, because isVisible answers at once. Asked too
  // early, it could still see the tab's heading, and Go back would not be pressed. A task that
  // stays on the tab needs no way back.
  const leads = async (text: string, place: () => Promise<void>) => {
    await task(page, text).getByRole('button').click()
    await place()
    if (!(await heading(page, 'Care team').isVisible())) await press(page, 'Go back')
    await expect(task(page, text)).toBeVisible()
    await expect(task(page, text)).not.toContainText('New')
  }
  await leads('no longer available', () => expect(heading(page, 'Care team')).toBeVisible())
  await leads('Outdoors', () => expect(page.locator('.habit-row.suggested')).toContainText('Outdoors'))
  await leads('Thought record', () => expect(page.getByText('Suggested')).toBeVisible())
  await leads('Relax', () => expect(page).toHaveURL(/\/relax/))
  await leads('Goals', () => expect(page).toHaveURL(/\/goals/))
  await leads('Noticing', () => expect(heading(page, 'Noticing')).toBeVisible())

  // Kept out of leads, which expects the row to remain without its mark. A finished collection
  // leaves the list altogether.
  await task(page, 'Collection').getByRole('button').click()
  await press(page, 'Finish')
  await press(page, 'OK, got it')
  await expect(heading(page, 'Care team')).toBeVisible()
  await expect(task(page, 'Collection')).toHaveCount(0)
})

test('documents open in the phone’s browser, say why they do not, and are nobody else’s', async ({
  page,
  context,
}) => {
  // Runs at every page load ahead of the app's own scripts, so it holds after the reload too. The
  // address goes to sessionStorage, where the test reads it later. An object is returned because
  // null is what a blocked window gives.
  await page.addInitScript(() => {
    window.open = (url) => {
      sessionStorage.setItem('opened', String(url))
      return {} as Window
    }
  })
  const member = await newMember({ hasDocuments: true, messagesFromCoach: 2 })
  await openWithSession(page, member)
  await openTab(page)
  await expect(task(page, 'Notes from your session')).toBeVisible()

  await press(page, 'Your documents: New')
  const notes = page.getByRole('button', { name: 'Open: Notes from your session' })
  await expect(notes).toBeVisible()
  // Set before the reload, which makes the app ask for the list again and meet the error; Try
  // again then brings the list.
  await nextReply('/account/documents', { to: member, status: 500 })
  await page.reload()
  await press(page, 'Try again')
  const row = page.locator('.document').filter({ has: notes })
  // Seeing the list does not take the mark away. It goes once the document has been opened,
  // further down.
  await expect(row).toContainText('New')
  expect(await accessibilityFaults(page)).toEqual([])
  await context.setOffline(true)
  await notes.click()
  await expect(page.getByRole('alertdialog')).toContainText('You’re offline.')
  await press(page, 'OK, got it')
  await context.setOffline(false)
  // The id in the path ties the failure to this one document, and the next click on it finds the
  // server answering again.
  await nextReply(`/account/documents/${await idOfSecondDocument(member)}`, { to: member, lost: 'request' })
  await notes.click()
  await expect(page.getByRole('alertdialog')).toContainText('couldn’t be opened')
  await press(page, 'OK, got it')
  await notes.click()
  await expect(row).not.toContainText('New')
  const address = await page.evaluate(() => sessionStorage.getItem('opened'))
  const file = await fetch(address!)
  expect([file.status, file.headers.get('Content-Type')]).toEqual([200, 'application/pdf'])
  // Puts a 0 behind every equals sign that has a character after it, so "a=7&b=xy" would become
  // "a=07&b=0xy". The server must refuse an address changed like that.
  expect((await fetch(address!.replace(/=(.)/g, '=0$1'))).status).toBe(403)

  // The coach's chat is reached from the tab, and read there.
  await press(page, 'Go back')
  await expect(task(page, 'Notes from your session')).toHaveCount(0)
  await press(page, /^Write to your care team: Health coach/)
  await expect(page.getByText('Message 2')).toBeVisible()
  await press(page, 'Go back')
  await expect(page).toHaveURL(/careteam$/)

  await signOut(page)
  const other = await newMember({ name: 'Alex' })
  await press(page, 'I have an account')
  await page.getByLabel('Email').fill(other.email)
  await page.getByLabel('Password', { exact: true }).fill(other.password)
  await page.keyboard.press('Enter')
  await atHome(page, 'Alex')
  await page.goto('/#/app/careteamtab')
  // This sentence shows that the tab has loaded; the counts of zero below would pass on an
  // unfinished page too.
  await expect(page.getByText('This is where the people who care for you will be.')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Your documents' })).toHaveCount(0)
  await expect(page.getByText('Noa')).toHaveCount(0)
})

test('a session can be joined from Home and the tab once it opens, and is gone the next day', async ({
  page,
}) => {
  // Starts are in minutes from now: the first session is 12 minutes away, the second 60 * 20 =
  // 1200 minutes, or 20 hours.
  const member = await newMember({
    careTeam: ['Ines'],
    appointments: [
      { startsIn: 12, with: 'Ines', duration: 50 },
      { startsIn: 60 * 20, with: 'Ines', selfSchedulingStatus: 'FOLLOW_UP' },
    ],
  })
  // Installed before the app is opened, so that the app's timers run on this clock and fastForward
  // can move them.
  await page.clock.install()
  await openWithSession(page, member)
  const cards = page.getByRole('article', { name: 'Appointment' })
  const join = cards.getByRole('button', { name: 'Join now' })
  await expect(cards).toHaveCount(2)
  await expect(cards.first()).toContainText('Clinical psychologist Ines Duarte')
  await expect(join).toHaveCount(0)
  // Four minutes on, the first session is 12 - 4 = 8 minutes away and can be joined; the second
  // cannot.
  await page.clock.fastForward('04:00')
  await expect(join).toHaveCount(1)

  await openTab(page)
  // Home shows both appointments, the tab one until Show more is pressed.
  await expect(cards).toHaveCount(1)
  await expect(join).toBeVisible()
  await press(page, 'Show more')
  await expect(cards.last().getByRole('button', { name: 'Change the time' })).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  // Ten hours later the 50-minute session is long over. The card that remains is the second one,
  // still 9 hours and 56 minutes away, so there is nothing to join.
  await page.clock.fastForward('10:00:00')
  await expect(cards).toHaveCount(1)
  await expect(join).toHaveCount(0)
})
