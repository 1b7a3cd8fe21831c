import { t } from '../texts.ts'

// The first x and y, or XXX and YYY, of these texts stand for numbers.

/** What a screen reader says of a slide. */
export const getSlideInstructions = (slide: number, slides: number) =>
  t('ARIA_SLIDE_INSTRUCTIONS').replace('x', String(slide)).replace('y', String(slides))

/** What a screen reader says of a password's strength. */
export const getPasswordValidatorMessage = (met: number, rules: number) =>
  t('ARIA_PASS_VALIDATOR_INSTRUCTIONS').replace('XXX', String(met)).replace('YYY', String(rules))
