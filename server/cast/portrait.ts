/** Numbers choose from the lists below. */
export interface Look {
  /**
   * An index into SKINS, from 0 to 5.
   */
  skin: number
  hair: 'short' | 'bob' | 'long' | 'bun' | 'curls' | 'bald'
  hairColor: number
  /**
   * Chooses the coat and the wall behind it together, so the two are matched by their place in
   * TOPS and WALLS.
   */
  top: number
}

/**
 * Looks are stored as places in these lists, so a new color belongs at the end: one put in between
 * would recolor everybody after it.
 */
const SKINS = ['#f6d7c3', '#eec3a2', '#d9a47c', '#bb8259', '#8f5c3c', '#6a4230']
const HAIRS = ['#1f1b1e', '#3d2a22', '#6b4428', '#a5552f', '#d8b06a', '#a9a7ab']
const TOPS = ['#2f7f79', '#44618f', '#c9713f', '#7b5a8c', '#3f6b4c', '#a84f5b']
/**
 * Must stay as long as TOPS, since one number reads both.
 */
const WALLS = ['#dbece6', '#e3e6f3', '#f7e6d4', '#ece2ef', '#e2eddc', '#f5e0df']

/** Behind the head, and over the forehead. */
const SHAPES: Record<Look['hair'], [back: string, front: string]> = {
  short: ['', 'M122 176c-6-66 32-96 78-96s84 30 78 96c-10-30-26-46-44-50-30 8-66 8-86-2-6 14-14 34-26 52z'],
  bob: [
    'M108 250c-14-110 24-176 92-176s106 66 92 176c-2 20-184 20-184 0z',
    'M126 178c0-50 30-86 74-86s74 36 74 86c-30-8-56-26-70-50-16 26-44 44-78 50z',
  ],
  long: [
    'M104 344c-4-70-10-270 96-270s100 200 96 270c-30 20-162 20-192 0z',
    'M126 186c-2-58 30-92 74-92s76 34 74 92c-20-14-44-40-50-66-18 30-56 50-98 66z',
  ],
  bun: [
    'M158 70a42 36 0 1 1 84 0 42 36 0 1 1-84 0zM120 180c-6-70 32-102 80-102s86 32 80 102z',
    'M126 172c2-48 30-80 74-80s72 32 74 80c-16-26-42-44-74-44s-58 18-74 44z',
  ],
  curls: [
    'M98 190a40 40 0 0 1 14-62 42 42 0 0 1 46-46 46 46 0 0 1 84 0 42 42 0 0 1 46 46 40 40 0 0 1 14 62 36 36 0 0 1-24 56H122a36 36 0 0 1-24-56z',
    'M128 168a26 26 0 0 1 22-44 54 46 0 0 1 100 0 26 26 0 0 1 22 44c-20-16-46-22-72-22s-52 6-72 22z',
  ],
  bald: ['', ''],
}

/** A friendly face in a few soft shapes. */
export function portrait({ skin, hair, hairColor, top }: Look) {
  // A look of skin 1, hairColor 4 and top 0 gives the face #eec3a2, the hair #d8b06a, the coat
  // #2f7f79 and the wall #dbece6.
  const [face, wall, coat] = [SKINS[skin], WALLS[top], TOPS[top]]
  // For 'bald' both paths are empty and draw nothing, so the drawing below needs no case of its
  // own.
  const [back, front] = SHAPES[hair]
  const fill = HAIRS[hairColor]
  const line = 'fill="none" stroke="#2b2326" stroke-width="5" stroke-linecap="round"'
  // What comes later covers what came before, so the order matters: the back hair lies under coat,
  // neck and face, and the front hair over the face. The shadow is painted on the neck before the
  // face, whose lower edge at 188 + 88 = 276 hides its upper part.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 400">
    <rect width="400" height="400" fill="${wall}"/>
    <path d="${back}" fill="${fill}"/>
    <path d="M44 400c6-84 62-116 156-116s150 32 156 116z" fill="${coat}"/>
    <path d="M166 240h68v58c0 40-68 40-68 0z" fill="${face}"/>
    <path d="M166 262c18 18 50 18 68 0v14c-18 18-50 18-68 0z" fill="#2b2326" opacity=".13"/>
    <ellipse cx="200" cy="188" rx="74" ry="88" fill="${face}"/>
    <path d="${front}" fill="${fill}"/>
    <path d="M160 176c6-5 14-5 20 0M220 176c6-5 14-5 20 0" ${line} opacity=".75"/>
    <circle cx="170" cy="192" r="6.5" fill="#2b2326"/><circle cx="230" cy="192" r="6.5" fill="#2b2326"/>
    <path d="M198 202c-3 8-3 12 4 13" ${line} opacity=".35"/>
    <path d="M176 234c14 14 34 14 48 0" ${line}/>
    <ellipse cx="152" cy="218" rx="13" ry="8" fill="#e0605a" opacity=".22"/>
    <ellipse cx="248" cy="218" rx="13" ry="8" fill="#e0605a" opacity=".22"/>
  </svg>`
}
