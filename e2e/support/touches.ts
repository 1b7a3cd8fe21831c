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

/** What takes some frames is done, such as measuring rows that have come into sight. */
export function frames(page: Page) {
  return page.evaluate(async () => {
    for (let frame = 0; frame < 20; frame++) await new Promise(requestAnimationFrame)
  })
}

/** A finger that moves from a place by so much. The browser may take it for scrolling, as a phone does. */
export async function drag(page: Page, [x, y]: [number, number], [right, down]: [number, number]) {
  const client = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...parts: number[]) =>
    client.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: parts.map((part) => ({ x: x + right * part, y: y + down * part })),
    })
  await takesTouches(page)
  await touch('touchStart', 0)
  for (let step = 1; step <= 8; step++) await touch('touchMove', step / 8)
  await touch('touchEnd')
}
