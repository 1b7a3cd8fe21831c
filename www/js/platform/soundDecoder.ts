import { reportCaught } from '../foundation/errors.ts'

export interface DecodedSound {
  samples: Float32Array
  /** In seconds. */
  duration: number
}

export interface SoundDecoder {
  /** Nothing where the phone cannot read it, though it may still play it. */
  decode(content: ArrayBuffer): Promise<DecodedSound | undefined>
}

/** A drawing needs no more: the lowest rate that every phone offers. */
const RATE = 8000

export const soundDecoder: SoundDecoder = {
  async decode(content) {
    try {
      const sound = await new OfflineAudioContext(1, 1, RATE).decodeAudioData(content)
      return { samples: sound.getChannelData(0), duration: sound.duration }
    } catch (error) {
      reportCaught(error, 'A recording cannot be drawn')
      return undefined
    }
  },
}
