/** Rings are drawn in a square of this width. */
export const RING = { size: 270, middle: 135, radius: 108 } as const

const CIRCLE = 2 * Math.PI

/** Positions are shares of the circle: 0 at the top, growing clockwise up to 1. */
export const angleAt = (position: number) => (position - 0.25) * CIRCLE

export function pointAt(position: number, radius: number = RING.radius) {
  const angle = angleAt(position)
  return { x: RING.middle + radius * Math.cos(angle), y: RING.middle + radius * Math.sin(angle) }
}

/** Of a point seen from the middle. Only its direction counts. */
export function positionOf(x: number, y: number) {
  return (Math.atan2(y, x) / CIRCLE + 1.25) % 1
}

/** Which of the steps, each with an equal section, lies there. A border belongs to the later one. */
export function stepAt(position: number, steps: number) {
  return Math.min(steps - 1, Math.floor(position * steps + 1e-9))
}

export const middleOf = (step: number, steps: number) => (step + 0.5) / steps

/** Where the handle stands for a value that was chosen before, or for none. */
export const startOf = (step: number | undefined, steps: number) => (step ? middleOf(step, steps) : 0)

export function strokeArc(
  canvas: CanvasRenderingContext2D,
  { from, to, color, width }: { from: number; to: number; color: string | CanvasGradient; width: number },
) {
  canvas.strokeStyle = color
  canvas.lineWidth = width
  canvas.beginPath()
  canvas.arc(RING.middle, RING.middle, RING.radius, angleAt(from), angleAt(to))
  canvas.stroke()
}

export function drawHandle(canvas: CanvasRenderingContext2D, position: number, color: string) {
  const { x, y } = pointAt(position)
  const disc = (radius: number, fill: string) => {
    canvas.fillStyle = fill
    canvas.beginPath()
    canvas.arc(x, y, radius, 0, CIRCLE)
    canvas.fill()
  }
  disc(21, 'rgb(16 46 56 / 8%)')
  disc(20, 'rgb(16 46 56 / 10%)')
  disc(19, 'white')
  disc(13, color)
}
