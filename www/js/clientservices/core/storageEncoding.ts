import lz from 'lz-string'
import { onText } from '../../platform/longTexts.ts'

const BASE64 = 'lz64;'
/** Written by earlier versions. */
const UTF16 = 'lz;'

/** The bridge to iOS loses texts that hold these two. */
export function withoutSeparators(text: string) {
  return text.replace(/[\u2028\u2029]/g, ' ')
}

export async function compress(text: string) {
  return BASE64 + (await onText('compress', text))
}

export async function decode(stored: string | undefined): Promise<string | undefined> {
  if (stored?.startsWith(BASE64)) return onText('decompress', stored.slice(BASE64.length))
  if (stored?.startsWith(UTF16)) return lz.decompressFromUTF16(stored.slice(UTF16.length)) ?? undefined
  return stored
}
