import { blend, COLORS, token } from '../../helpers/colors.ts'

/** The face of one mood in a square of 48. A value between two moods has every number between theirs. */
interface Face {
  /** Half the width of an eye, how far it bends down, half its height. */
  eye: readonly [width: number, bend: number, height: number]
  /** How far a brow falls to its outer end, how clearly it shows. */
  brow: readonly [fall: number, strength: number]
  /** Half the width of the mouth, how far its upper and its lower line bend down, where it lies. */
  mouth: readonly [width: number, upper: number, lower: number, y: number]
}

/** From the heaviest mood to the lightest. */
const FACES: readonly Face[] = [
  { eye: [2.7, 3, 0], brow: [2.2, 1], mouth: [4.6, -5, -5, 39] },
  { eye: [0, 0, 1], brow: [1.8, 1], mouth: [4.4, -4.2, -4.2, 38.2] },
  { eye: [0, 0, 1], brow: [0.6, 0], mouth: [3.6, -2.6, -2.6, 37.2] },
  { eye: [0, 0, 1], brow: [0, 0], mouth: [3.4, 0, 0, 36.2] },
  { eye: [0, 0, 1], brow: [0, 0], mouth: [4, 3.4, 3.4, 35] },
  { eye: [0, 0, 1.1], brow: [0, 0], mouth: [5.4, 6.4, 6.4, 33.8] },
  { eye: [2.6, -4.4, 0], brow: [0, 0], mouth: [5.8, 0.6, 11.5, 33] },
]

export const DROP =
  'M27 1.2c.5 8.8 15 14.6 15 27.7a18 17.9 0 0 1-36 0c0-6.9 4.4-11.2 9-15.4C19.6 9.5 24.6 6.2 27 1.2Z'

/** What to draw for a mood from 1 to 7. Any number between is a face as well: it can follow a finger. */
export function faceOf(value: number) {
  const mood = Math.min(7, Math.max(1, value))
  const below = FACES[Math.floor(mood) - 1]!
  const above = FACES[Math.ceil(mood) - 1]!
  const between = <Part extends keyof Face>(part: Part) =>
    below[part].map((from, index) => from + (above[part][index]! - from) * (mood % 1)) as number[] as [
      ...Face[Part],
    ]

  const [width, bend, height] = between('eye')
  const [fall, browStrength] = between('brow')
  const [half, upper, lower, y] = between('mouth')
  const eye = (x: number, out: number) =>
    `M${x - out} ${27 - height}Q${x} ${27 + bend} ${x + out} ${27 + height}`
  const brow = (inner: number, outer: number) => `M${inner} ${21.6 - fall / 2}L${outer} ${21.6 + fall / 2}`
  return {
    color: blend(COLORS[7 - Math.floor(mood)]!, COLORS[7 - Math.ceil(mood)]!, mood % 1),
    eyes: eye(16.8, width) + eye(31.2, -width),
    brows: brow(20, 14.2) + brow(28, 33.8),
    browStrength,
    mouth: `M${24 - half} ${y}Q24 ${y + upper} ${24 + half} ${y}Q24 ${y + lower} ${24 - half} ${y}Z`,
  }
}

interface Place {
  /** Of the middle. */
  x: number
  y: number
  size: number
  /** In place of the mood's. */
  color?: string
  /** Where it looks, from -1 to 1 to each side. */
  gaze?: { x: number; y: number }
}

/** The same face on a canvas. */
export function drawMoodFace(canvas: CanvasRenderingContext2D, value: number, place: Place) {
  const { x, y, size, gaze = { x: 0, y: 0 } } = place
  const { color, eyes, brows, browStrength, mouth } = faceOf(value)
  const ink = token('ink')
  canvas.save()
  canvas.translate(x - size / 2, y - size / 2)
  canvas.scale(size / 48, size / 48)
  canvas.fillStyle = place.color ?? color
  canvas.fill(new Path2D(DROP))
  canvas.translate(1.6 * gaze.x, 1.2 * gaze.y)
  Object.assign(canvas, { fillStyle: ink, strokeStyle: ink, lineCap: 'round', lineJoin: 'round' })
  canvas.lineWidth = 3
  canvas.stroke(new Path2D(eyes))
  canvas.lineWidth = 2.6
  canvas.stroke(new Path2D(mouth))
  canvas.fill(new Path2D(mouth))
  canvas.globalAlpha *= browStrength
  canvas.lineWidth = 2
  canvas.stroke(new Path2D(brows))
  canvas.restore()
}
