import type { SpokenFile } from '../thoughts/thought.ts'

/** What the app speaks with every breath. */
export const AFFIRMATIONS = [
  'I am calm',
  'I am strong',
  'I am',
  'I believe in myself',
  'I can accomplish anything',
  'I can handle whatever comes my way',
  'I love myself',
  'This too shall pass',
]

/** Its files are called by what they say. */
export const affirmationFile = (sentence: string) =>
  `img/breathing-sounds/narration-visualization/female/${sentence.replaceAll(' ', '-')}.mp3`

/**
 * Where the spoken words of the exercise come from: the app's own, or what the member has recorded for it. The
 * address may be a link's: anything else means no words.
 */
export function affirmationSource(
  src: unknown,
  own?: SpokenFile,
): { packaged: string; sentence: string } | { recording: string } | undefined {
  if (typeof src !== 'string') return undefined
  const sentence = AFFIRMATIONS.find((sentence) => affirmationFile(sentence) === src)
  if (sentence) return { packaged: src, sentence }
  return src === own?.fileName ? { recording: own.path } : undefined
}
