import type { SpokenFile } from '../thoughts/thought.ts'

const PACKAGED = /^img\/breathing-sounds\/narration-visualization\/\w+\/[\w-]+\.mp3$/

/**
 * Where the spoken words of the exercise come from: the app's own, or what the member has recorded for it. The
 * address may be a link's: anything else means no words.
 */
export function affirmationSource(
  src: unknown,
  own?: SpokenFile,
): { packaged: string } | { recording: string } | undefined {
  if (typeof src !== 'string') return undefined
  if (PACKAGED.test(src)) return { packaged: src }
  return src === own?.fileName ? { recording: own.path } : undefined
}
