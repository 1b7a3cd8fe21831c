import { expect, type Page } from '@playwright/test'

/** A picture as tall as a phone takes them: larger than is sent. */
export async function choosePicture(page: Page) {
  const content = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(1500, 3000)
    canvas.getContext('2d')!.fillRect(0, 0, 700, 900)
    const bytes = new Uint8Array(await (await canvas.convertToBlob({ type: 'image/png' })).arrayBuffer())
    return Array.from(bytes)
  })
  await page.getByRole('button', { name: 'Add a picture', exact: true }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Choose from your pictures', exact: true }).click()
  const file = { name: 'cat.png', mimeType: 'image/png', buffer: Buffer.from(content) }
  await (await chooser).setFiles(file)
  await expect(page.getByRole('img', { name: 'The picture you chose' })).toBeVisible()
}
