import { TextZoom } from '@capacitor/text-zoom'
import { onPhone } from './phone.ts'

export interface TextSize {
  /** The text size that the member chose for the phone, in per cent; nothing in a browser. */
  preferredZoom(): Promise<number | undefined>
}

export const textSize: TextSize = {
  async preferredZoom() {
    if (!onPhone) return undefined
    // Android's web view would enlarge the texts a second time.
    await TextZoom.set({ value: 1 })
    return Math.round((await TextZoom.getPreferred()).value * 100)
  },
}
