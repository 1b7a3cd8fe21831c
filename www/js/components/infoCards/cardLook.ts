import type { InfoCard } from '../../clientservices/paths/path.ts'

const COLORS = ['green', 'blue', 'purple', 'yellow', 'orange', 'red']
const CONFETTI = 7

const doodle = () => 'img/paths/doodles/doodles-1.svg'
const confetti = () => `./img/paths/confetti/confetti-${Math.floor(Math.random() * CONFETTI) + 1}.png`

/** The layouts that open an activity, and what they show without a picture. Drawings in one colour end in `.svg`. */
const INTROS: Record<string, () => string> = {
  ANXIETY_INTRO: confetti,
  AUDIO_INTRO: confetti,
  MINDFUL_INTRO: doodle,
  MINDFUL_INTRO_AUDIO: doodle,
  MINDFUL_INTRO_VIDEO: doodle,
}

export const isIntro = ({ layout }: InfoCard) => layout in INTROS

export const defaultPicture = ({ layout }: InfoCard) => INTROS[layout]?.()

/** A colour by the name that a card gives it, as dark or as light as its ground asks for. */
export function colorOf(name = '') {
  return COLORS.includes(name) ? `var(--card-${name})` : 'var(--front)'
}

/** Only some layouts colour their titles. */
export function titleColorOf(card: InfoCard) {
  const isColored = isIntro(card) || card.layout === 'SOLIDCOLOR_VIDEO'
  return isColored ? colorOf(card.layoutAttributes?.cardtitlecolor) : undefined
}

/** What a card stands on, for the whole page. The picture of an intro fills it, behind white words. */
export function groundOf(card?: InfoCard) {
  const name = card?.layoutAttributes?.backgroundcolor ?? ''
  if (name === 'black' || (card?.imageUrl && isIntro(card))) return { class: 'night' }
  if (COLORS.includes(name)) return { class: 'surface', style: { background: `var(--${name}-mist)` } }
  return { class: name === 'white' ? 'surface' : 'mist' }
}
