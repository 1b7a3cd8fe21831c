/*
 * Builds the preferences offered before an exercise, each with its list of choices and the id of
 * the one chosen by default. Choices start as pairs of value and label, written out here, counted
 * up by `numbers` or taken from the imported sounds and affirmations. `option` then numbers them
 * by position, so a default id is a place in the list and has to be checked again whenever choices
 * are added in front of it or reordered. The ids of the preferences themselves are given by hand
 * and must stay distinct, since two of them share a key.
 */
import { AFFIRMATIONS } from '../../www/js/clientservices/relax/affirmations.ts'
import { BACKGROUND_SOUNDS } from '../../www/js/clientservices/relax/backgroundSounds.ts'
import type { MeditationPreference } from '../../www/js/clientservices/relax/meditation.ts'

/**
 * Values are text even for switches and numbers: 'false' is a non-empty string and so truthy, and
 * has to be compared as text. `Object.entries` yields this same shape, which makes the keys of
 * `BACKGROUND_SOUNDS` the values and its values the labels.
 */
type Choice = [value: string, label: string]

/** The first value has the id 1. */
function option(
  id: number,
  key: string,
  label: string,
  icon: string,
  defaultValueId: number,
  choices: Choice[],
) {
  // Ids follow the position alone. For the affirmations, 'Record my own' comes first and gets 1,
  // so the default of 2 is the first of `AFFIRMATIONS`.
  const values = choices.map(([value, label], index) => ({ id: index + 1, value, label }))
  // `defaultValueId` has to lie between 1 and the number of choices; the type only asks for a
  // number.
  return { id, key, label, icon, values, defaultValueId } satisfies MeditationPreference
}

/**
 * Both ends are included: 5 to 25 gives 21 choices, hence the `+ 1` in the length.
 */
function numbers(from: number, to: number, unit: string): Choice[] {
  // The id of a choice is not its number. With a start of 5, id 4 is '8', so a breath lasts 8
  // seconds by default, and id 6 is '10', so the default length is 10 minutes. Another `from`
  // would shift what these defaults mean.
  return Array.from({ length: to - from + 1 }, (_, index) => [`${from + index}`, `${from + index} ${unit}`])
}

/**
 * Shared by `ending` and `endingOfNight`, which differ in their id and default: 1 returns, 2 lets
 * the sounds go on. Swapping the two lines would swap both defaults.
 */
const ENDINGS: Choice[] = [
  ['false', 'Return'],
  ['true', 'Continue Sounds'],
]

/** What members can choose before an exercise. An exercise names those that it offers. */
export const options = {
  sound: option(1, 'bg_audio_src', 'Background sound', 'wave', 1, Object.entries(BACKGROUND_SOUNDS)),
  cycle: option(2, 'breathe_cycle_length', 'Length of a breath', 'wind', 4, numbers(5, 25, 'seconds')),
  breathSounds: option(3, 'disable_breathing_sounds', 'Sound of the breath', 'volume', 1, [
    ['false', 'On'],
    ['true', 'Off'],
  ]),
  ending: option(4, 'enable_meditation_mode', 'At the end', 'repeat', 1, ENDINGS),
  /** The same for who may be asleep by then. */
  endingOfNight: option(8, 'enable_meditation_mode', 'At the end', 'repeat', 2, ENDINGS),
  length: option(5, 'meditation_length', 'Length', 'clock', 6, numbers(5, 30, 'minutes')),
  bell: option(6, 'meditation_bell', 'Bell at the end', 'bell', 1, [
    ['true', 'On'],
    ['false', 'Off'],
  ]),
  affirmation: option(
    ...([7, 'affirmation', 'Words for you', 'message', 2] as const),
    ['Record my own', ...AFFIRMATIONS].map((text) => [text, text]),
  ),
}
