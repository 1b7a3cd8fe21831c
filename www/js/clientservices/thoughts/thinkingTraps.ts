// Heavy: import this file only from screens that load later.
import type { TextKey } from '../../texts.ts'

export interface ThinkingTrap {
  label: TextKey
  /** Where it is chosen, if that is not its label. */
  title?: TextKey
  description: TextKey
  example?: TextKey
  /** The example is no quotation. */
  isPlain?: boolean
}

const trap = <Name extends string>(name: Name, isPlain = false) =>
  ({
    label: `THOUGHTS_EMOTIONS_${name}`,
    description: `THOUGHTS_EMOTIONS_${name}_DESCRIPTION`,
    example: `THOUGHTS_EMOTIONS_${name}_EXAMPLE`,
    isPlain,
  }) as const

/** In the order in which several of them are named together. */
export const thinkingTraps = {
  catastrophizing: trap('CATASTROPHIZING'),
  black_and_white: trap('BLACK_WHITE'),
  emotional_reasoning: trap('EMOTIONAL_REASONING'),
  mind_reading: trap('MIND_READING'),
  fortune_telling: trap('FORTUNE_TELLING'),
  extreme_words: trap('PRESSURIZED', true),
  judging: trap('LABELLING', true),
  personalization: trap('PERSONALIZATION'),
  overgeneralizing: trap('GENERALIZING'),
  negative_filtering: trap('NEGATIVE'),
  notsure: { label: 'NEGATIVE_THOUGHT', title: 'IM_NOT_SURE', description: 'IM_NOT_SURE_DESC' },
} satisfies Record<string, ThinkingTrap>

export type TrapKey = keyof typeof thinkingTraps

/** The best known first, as they are offered. */
export const TRAPS_TO_CHOOSE: readonly TrapKey[] = [
  'catastrophizing',
  'black_and_white',
  'negative_filtering',
  'personalization',
  'mind_reading',
  'judging',
  'fortune_telling',
  'emotional_reasoning',
  'extreme_words',
  'overgeneralizing',
  'notsure',
]

/** A tap on one of them: either some traps are chosen, or none that the member could name. */
export function chooseTrap(chosen: readonly TrapKey[], key: TrapKey): TrapKey[] {
  const others = chosen.filter((other) => other !== key && other !== 'notsure')
  const next = key === 'notsure' ? [] : chosen.includes(key) ? others : [...others, key]
  return next.length > 0 ? next : ['notsure']
}
