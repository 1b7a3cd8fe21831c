const PACKAGED = /^img\/breathing-sounds\/narration-visualization\/\w+\/[\w-]+\.mp3$/
const RECORDING = /^[\w-]+\.\w+$/

/** Where the spoken words of the exercise come from. The address may be a link's: anything else means no words. */
export function affirmationSource(src: unknown): { packaged: string } | { recording: string } | undefined {
  if (typeof src !== 'string') return undefined
  if (PACKAGED.test(src)) return { packaged: src }
  return RECORDING.test(src) ? { recording: src } : undefined
}
