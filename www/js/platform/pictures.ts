import type { CameraPlugin } from '@capacitor/camera'

/** A JPEG that fits into 1024 by 1024 pixels; nothing when the member takes none. */
export interface Pictures {
  /** With the camera. */
  take(): Promise<Blob | undefined>
  /** From those on the device. */
  choose(): Promise<Blob | undefined>
}

const LONGEST_SIDE = 1024
const options = { targetWidth: LONGEST_SIDE, targetHeight: LONGEST_SIDE, webUseInput: true }

export const pictures: Pictures = {
  take: () => get(async (camera) => (await camera.takePhoto(options)).webPath),
  choose: () => get(async (camera) => (await camera.chooseFromGallery(options)).results[0]?.webPath),
}

async function get(ask: (camera: CameraPlugin) => Promise<string | undefined>) {
  try {
    const { Camera } = await import('@capacitor/camera')
    const address = await ask(Camera)
    return address === undefined ? undefined : await fit(await (await fetch(address)).blob())
  } catch (error) {
    // Also when the member closes the camera.
    console.info('There is no picture', error)
    return undefined
  }
}

/** Browsers hand over the file as it is. */
async function fit(picture: Blob) {
  const image = await createImageBitmap(picture)
  const scale = Math.min(1, LONGEST_SIDE / Math.max(image.width, image.height))
  if (scale === 1 && picture.type === 'image/jpeg') return picture
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(image.width * scale)
  canvas.height = Math.round(image.height * scale)
  canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height)
  return new Promise<Blob | undefined>((resolve) =>
    canvas.toBlob((jpeg) => resolve(jpeg ?? undefined), 'image/jpeg', 0.9),
  )
}
