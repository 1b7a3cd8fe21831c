import { expect, test, type Page } from '@playwright/test'
import { newMember } from '../support/server.ts'
import { atHome, leaveAndReturn, openWithSession } from '../support/session.ts'

/** Of white text on a picture, at the brightest of its points. */
function lowestContrast(page: Page, png: Buffer) {
  return page.evaluate(
    async (address) => {
      const picture = new Image()
      picture.src = address
      await picture.decode()
      const canvas = new OffscreenCanvas(picture.width, picture.height).getContext('2d')!
      canvas.drawImage(picture, 0, 0)
      const { data } = canvas.getImageData(0, 0, picture.width, picture.height)
      const light = (part: number) =>
        part <= 10 ? part / 255 / 12.92 : ((part / 255 + 0.055) / 1.055) ** 2.4
      let brightest = 0
      for (let at = 0; at < data.length; at += 4) {
        const [red, green, blue] = [data[at]!, data[at + 1]!, data[at + 2]!].map(light) as [
          number,
          number,
          number,
        ]
        brightest = Math.max(brightest, 0.2126 * red + 0.7152 * green + 0.0722 * blue)
      }
      return 1.05 / (brightest + 0.05)
    },
    `data:image/png;base64,${png.toString('base64')}`,
  )
}

test('white words can be read on the landscape, and over a film that is all white', async ({ page }) => {
  await page.goto('/')
  await expect(page.getByRole('button', { name: 'Get started' })).toBeVisible()
  await page.addStyleTag({ content: '.shell { visibility: hidden !important } html { background: white }' })
  expect(await lowestContrast(page, await page.screenshot())).toBeGreaterThan(4.5)
  await page.evaluate(() => document.documentElement.classList.add('has-film'))
  expect(await lowestContrast(page, await page.screenshot())).toBeGreaterThan(4.5)
})

test.describe('where things may move', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } })

  test('the waves behind Home carry white words, and rest while another screen shows', async ({ page }) => {
    await openWithSession(page, await newMember())
    const isPlaying = () =>
      page.evaluate(() => {
        const film = document.querySelector('video')
        return !!film && !film.paused && film.currentTime > 0
      })
    await expect.poll(isPlaying).toBe(true)
    // What fades would still show.
    await page.addStyleTag({
      content: '.shell, .shell * { visibility: hidden !important; transition: none !important }',
    })
    for (let moment = 0; moment < 3; moment++) {
      expect(await lowestContrast(page, await page.screenshot())).toBeGreaterThan(4.5)
    }
    await page.evaluate(() => void (location.hash = '/app/habits'))
    await expect.poll(isPlaying).toBe(false)
  })
})

test('a phone on its side shows all of the start and every key of the lock', async ({ page }) => {
  await page.setViewportSize({ width: 667, height: 331 })
  await page.goto('/')
  for (const name of ['Get started', 'I have an account']) {
    await expect(page.getByRole('button', { name })).toBeInViewport({ ratio: 1 })
  }
  await expect(page.getByText('A calm place to take care of your mind')).toBeInViewport({ ratio: 1 })

  await openWithSession(page, await newMember({ passcode: '0123' }))
  await atHome(page)
  await leaveAndReturn(page)
  for (const name of ['1', '0', 'Forgot?']) {
    await expect(page.getByRole('button', { name, exact: true })).toBeInViewport({ ratio: 1 })
  }
})

test('in forced colours a line shows which tab is chosen', async ({ page }) => {
  await page.emulateMedia({ forcedColors: 'active' })
  await openWithSession(page, await newMember())
  await atHome(page)
  await expect(page.getByRole('tab', { name: 'Home' })).toHaveCSS('outline-width', '3px')
  await expect(page.getByRole('tab', { name: 'Explore' })).toHaveCSS('outline-width', '1px')
})
