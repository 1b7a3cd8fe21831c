import type { CameraPlugin } from '@capacitor/camera'
import { onPhone } from './phone.ts'

/** A JPEG that fits into 1024 by 1024 pixels; nothing when the member takes none. */
export interface Pictures {
  /** With the camera. */
  take(): Promise<Blob | undefined>
  /** From those on the device. */
  choose(): Promise<Blob | undefined>
}

const LONGEST_SIDE = 1024
const options = { targetWidth: LONGEST_SIDE, targetHeight: LONGEST_SIDE }

export const pictures: Pictures = {
  take: () => get('environment', async (camera) => (await camera.takePhoto(options)).webPath),
  choose: () => get('', async (camera) => (await camera.chooseFromGallery(options)).results[0]?.webPath),
}

type Ask = (camera: CameraPlugin) => Promise<string | undefined>

async function get(capture: string, ask: Ask) {
  try {
    const picture = await (onPhone ? askPhone(ask) : askBrowser(capture))
    return picture && (await fit(picture))
  } catch (error) {
    // Also when the member closes the camera.
    console.info('There is no picture', error)
    return undefined
  }
}

async function askPhone(ask: Ask) {
  const { Camera } = await import('@capacitor/camera')
  const address = await ask(Camera)
  return address === undefined ? undefined : (await fetch(address)).blob()
}

/** Without the plugin: that would have to be loaded first, and Safari opens a chooser only within the tap itself. */
function askBrowser(capture: string) {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept: 'image/*', hidden: true })
  if (capture) input.capture = capture
  document.body.append(input)
  return new Promise<Blob | undefined>((resolve) => {
    input.onchange = input.oncancel = () => {
      input.remove()
      resolve(input.files?.[0])
    }
    input.click()
  })
}

/** Drawn anew, it stands upright by itself, and no longer tells where it was taken. */
async function fit(picture: Blob) {
  const image = await createImageBitmap(picture)
  const scale = Math.min(1, LONGEST_SIDE / Math.max(image.width, image.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(image.width * scale)
  canvas.height = Math.round(image.height * scale)
  const context = canvas.getContext('2d')!
  // A JPEG has nothing that could be seen through.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  return new Promise<Blob | undefined>((resolve) =>
    canvas.toBlob((jpeg) => resolve(jpeg ?? undefined), 'image/jpeg', 0.9),
  )
}
