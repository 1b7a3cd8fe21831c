import type { IconNode } from 'lucide'

// Drawn for this app on the grid of the line icons. When an icon is filled, its body takes the colour
// and its detail is cut out of it; lines stay lines.
const body = (d: string): IconNode[number] => ['path', { d, class: 'body' }]
const detail = (d: string): IconNode[number] => ['path', { d, class: 'detail' }]
const line = (d: string): IconNode[number] => ['path', { d, class: 'line' }]

/** A flame over still water. */
export const home: IconNode = [
  body('M12.4 2.5c.5 3.4 6.6 6.7 6.6 12.3a7 7 0 0 1-14 0c0-3.2 1.9-5.4 3.6-7.3 1.5-1.6 3-3 3.8-5Z'),
  detail('M8 15.2c1.4-1 2.7-1 4 0s2.6 1 4 0'),
]

/** A compass with a leaf for a needle. */
export const explore: IconNode = [
  body('M21 12a9 9 0 1 1-18 0 9 9 0 0 1 18 0Z'),
  detail('M15.9 8.1c.3 3.2-.8 5.6-3.3 6.9-1.4.7-2.9 1-4.5.9-.3-3.2.8-5.6 3.3-6.9 1.4-.7 2.9-1 4.5-.9Z'),
]

/** Words that are meant well. */
export const careTeam: IconNode = [
  body(
    'M12 3.5c5 0 9 3.4 9 7.8s-4 7.8-9 7.8c-1 0-2-.1-2.9-.4L4.6 20.8l.9-4C3.9 15.4 3 13.5 3 11.3c0-4.4 4-7.8 9-7.8Z',
  ),
  detail('M12 14.8c-1.9-1.2-3.4-2.5-3.4-4.1a1.8 1.8 0 0 1 3.4-.8 1.8 1.8 0 0 1 3.4.8c0 1.6-1.5 2.9-3.4 4.1Z'),
]

export const community: IconNode = [
  body('M12.3 8a3.3 3.3 0 1 1-6.6 0 3.3 3.3 0 0 1 6.6 0Z'),
  body('M2.8 19.5c0-3.6 2.7-5.9 6.2-5.9s6.2 2.3 6.2 5.9Z'),
  line('M15.3 4.9a3.3 3.3 0 0 1 0 6.2'),
  line('M17.6 14.1c2.2.8 3.6 2.7 3.6 5.4'),
]

export const me: IconNode = [
  body('M16 7.8a4 4 0 1 1-8 0 4 4 0 0 1 8 0Z'),
  body('M4.8 20.5c0-4 3.1-6.3 7.2-6.3s7.2 2.3 7.2 6.3Z'),
]

/** The drop of the logo, half full. */
export const mark: IconNode = [
  body('M13.4 2.4c.2 3.9 6.5 6.5 6.5 12.3a7.9 7.9 0 0 1-15.8 0c0-3.1 1.9-5 4-6.8 2-1.8 4.2-3.2 5.3-5.5Z'),
  detail('M4.6 15.4c2.4-1.7 4.9-1.7 7.4 0s5 1.7 7.4 0'),
]
