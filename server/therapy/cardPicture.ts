/*
 * Draws a health plan card as an SVG string, with a box behind the number that the reader is to
 * look for. The y of each entry in NUMBERS places its label, its number and its box together, so
 * moving a row means changing one value.
 */
import { escapeMarkup } from '../../www/js/helpers/escapeMarkup.ts'

const NUMBERS = {
  member: { label: 'MEMBER ID', text: 'JH-4820-1177', y: 176 },
  group: { label: 'GROUP NO.', text: '60315', y: 250 },
}

/** The card of a health plan, with one of its numbers marked. */
export function cardPicture(name: string, marked: keyof typeof NUMBERS) {
  const rows = Object.entries(NUMBERS).map(([key, { label, text, y }]) => {
    // The box comes before the texts because SVG paints in document order; later, its white fill
    // would cover them. For y 176 it reaches from 140 to 206, around the label at 164 and the
    // number at 192.
    const mark =
      key === marked
        ? `<rect x="24" y="${y - 36}" width="300" height="66" rx="14" fill="#fff" stroke="#1d7a5f" stroke-width="4"/>`
        : ''
    return `${mark}<text x="42" y="${y - 12}" font-size="15" fill="#476069" letter-spacing="1">${label}</text>
      <text x="42" y="${y + 16}" font-size="25" font-weight="600" fill="#12303a">${text}</text>`
  })
  // SVG text does not wrap, so a name of more than 28 characters is set at 15 instead of 26. Its
  // length is taken before escaping, which can add characters.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 560 340" font-family="Inter, Helvetica, Arial, sans-serif">
    <rect width="560" height="340" rx="28" fill="#dcefe9"/>
    <path d="M330 340c40-70 120-120 230-132v104a28 28 0 0 1-28 28z" fill="#8cc5b4" opacity=".7"/>
    <path d="M400 340c40-40 90-64 160-70v42a28 28 0 0 1-28 28z" fill="#4f9d86" opacity=".7"/>
    <circle cx="54" cy="58" r="20" fill="#1d7a5f"/><path d="M54 46v24M42 58h24" stroke="#fff" stroke-width="6" stroke-linecap="round"/>
    <text x="88" y="67" font-size="${name.length > 28 ? 15 : 26}" font-weight="700" fill="#12303a">${escapeMarkup(name)}</text>
    ${rows.join('')}
  </svg>`
}
