import { expect, type Page } from '@playwright/test'

/**
 * In their first moments screens and windows take no touches. Playwright’s own taps wait for that; a wheel, a drag or
 * a tap at a place of the page waits here, once something of the screen can be seen.
 */
export async function takesTouches(page: Page) {
  await page.locator('.screen.shown').evaluateAll((screens) => {
    const animations = screens.flatMap((screen) => screen.getAnimations({ subtree: true }))
    const rests = animations.filter(
      (animation) => 'animationName' in animation && animation.animationName === 'rest',
    )
    return Promise.allSettled(rests.map(({ finished }) => finished))
  })
  await expect(page.locator('.tap-guard')).toHaveCount(0)
}
