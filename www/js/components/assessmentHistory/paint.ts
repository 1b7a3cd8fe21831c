import { token } from '../../helpers/colors.ts'
import { HEIGHT, type WeeksInChart } from './layOut.ts'

const LABEL_LINE = 15
const LABEL_SIZE = 10

export function paint(
  canvas: CanvasRenderingContext2D,
  width: number,
  { sections, dots, lines }: WeeksInChart,
) {
  const section = width / sections.length
  const { fontFamily, fontSize } = getComputedStyle(canvas.canvas)
  canvas.textAlign = 'center'
  // Dates grow with the system's text size as far as the columns allow.
  const longest = Math.max(...sections.map(({ label = '' }) => label.length))
  const size = Math.min((parseFloat(fontSize) / 16) * LABEL_SIZE, (section / longest) * 1.7)

  sections.forEach(({ left, label = '' }, index) => {
    canvas.fillStyle = token(index % 2 ? 'tint' : 'mist')
    canvas.fillRect(left, 0, section, HEIGHT)
    canvas.font = `${size}px ${fontFamily}`
    canvas.fillStyle = token('ink-soft')
    canvas.fillText(label, left + section / 2, LABEL_LINE)
  })

  canvas.strokeStyle = token('data-green')
  canvas.lineWidth = 2
  canvas.beginPath()
  for (const [from, to] of lines) {
    canvas.moveTo(from.x, from.y)
    canvas.lineTo(to.x, to.y)
  }
  canvas.stroke()

  canvas.font = `680 12px ${fontFamily}`
  for (const { x, y, score } of dots) {
    canvas.fillStyle = token('data-green')
    canvas.beginPath()
    canvas.arc(x, y, 4, 0, 2 * Math.PI)
    canvas.fill()
    canvas.fillStyle = token('ink')
    canvas.fillText(String(score), x - 2, y - 7)
  }
}
