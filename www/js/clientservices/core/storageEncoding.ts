import lz from 'lz-string'

const BASE64 = 'lz64;'
/** Written by earlier versions. */
const UTF16 = 'lz;'

/** The bridge to iOS loses texts that hold these two. */
export function withoutSeparators(text: string) {
  return text.replace(/[\u2028\u2029]/g, ' ')
}

export function compress(text: string) {
  return BASE64 + lz.compressToBase64(text)
}

export function decode(stored: string | undefined): string | undefined {
  if (stored?.startsWith(BASE64)) return lz.decompressFromBase64(stored.slice(BASE64.length)) ?? undefined
  if (stored?.startsWith(UTF16)) return lz.decompressFromUTF16(stored.slice(UTF16.length)) ?? undefined
  return stored
}
