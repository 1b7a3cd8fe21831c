import { expect, test } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { openStyleLibrary } from '../support/styleLibrary.ts'

test.beforeEach(({ page }) => openStyleLibrary(page))

test('every part of the kit is accessible', async ({ page }) => {
  expect(await accessibilityFaults(page)).toEqual([])
})

test('tiles and tabs answer touch and keyboard', async ({ page }) => {
  const tiles = ['Finding calm in a busy week', 'Grounding for a hard moment', 'New parents']
  for (const name of tiles) {
    await page.getByRole('button', { name }).tap()
    await page.keyboard.press('Enter')
  }
  await expect(page.getByText(`Tiles tapped: ${2 * tiles.length}`)).toBeVisible()

  const careTeam = page.getByRole('button', { name: 'Care team' }).first()
  await careTeam.press('Enter')
  await expect(careTeam).toHaveAttribute('aria-current', 'page')

  // The parent of these tabs refuses every tap.
  await page.locator('#sample-tab-explore-2').tap()
  await expect(page.locator('#sample-tab-care-team-2')).toHaveClass('active')
})

test('progress grows step by step and is told in words', async ({ page }) => {
  await expect(page.getByRole('progressbar', { name: '67% complete' })).toBeVisible()

  await page.getByRole('button', { name: 'Next', exact: true }).click()
  const steps = page.getByRole('progressbar', { name: 'Step 3' })
  const fill = steps.locator('div')
  await expect(steps).toHaveAttribute('aria-valuenow', '2')
  await expect(fill).toHaveAttribute('style', 'width: 50%;')
})

test('no text size and no narrow screen pushes the page sideways', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 640 })
  await page.evaluate(() => document.documentElement.classList.add('text-zoom-accessibility-medium'))
  const wide = await page.evaluate(() =>
    [...document.querySelectorAll('[data-scroller] section > :not(.band), [data-scroller] .samples > *')]
      .filter((element) => element.getBoundingClientRect().right > innerWidth + 1)
      .map((element) => element.outerHTML.slice(0, 200)),
  )

  expect(wide).toEqual([])
})

test('"Close" leads home', async ({ page }) => {
  await page.getByRole('button', { name: 'Close' }).click()
  await expect(page).toHaveURL(/\/app\/home$/)
})
