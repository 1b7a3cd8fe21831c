// Makes `waves.mp4`: the app's own landscape, with a breath of wind on the lake. It begins where it ends.
// Needs ffmpeg and Chromium: node www/film/renderWaves.mjs
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { chromium } from '@playwright/test'

const SIZE = 1440
const SECONDS = 12
const RATE = 24
const FRAMES = SECONDS * RATE
/** Where the picture's lake begins. */
const SHORE = Math.round((900 / 1600) * SIZE)

/** How the water heaves: each wave passes a whole number of times, so that the last frame meets the first. */
const WAVES = [
  { passes: 3, across: 1.1, away: 4, height: 1 },
  { passes: 4, across: -1.7, away: 9, height: 0.7 },
  { passes: 5, across: 2.6, away: 16, height: 0.5 },
  { passes: 7, across: -0.8, away: 27, height: 0.35 },
]

const picture = readFileSync(new URL('../img/landscape.svg', import.meta.url), 'utf8')
// The last shape is the near bank with its trees: it stands still, in front of the water.
const bankAt = picture.lastIndexOf('<path')
const shapesAt = picture.indexOf('</defs>') + '</defs>'.length
const [scene, bank] = await pixelsOf([
  `${picture.slice(0, bankAt)}</svg>`,
  picture.slice(0, shapesAt) + picture.slice(bankAt),
])

const still = drawStill()

const output = new URL('waves.mp4', import.meta.url).pathname
const film = spawn(
  'ffmpeg',
  [
    ...`-y -loglevel error -f rawvideo -pix_fmt rgb24 -s ${SIZE}x${SIZE} -r ${RATE} -i -`.split(' '),
    ...'-an -c:v libx264 -profile:v high -preset slow -crf 24 -aq-mode 3 -g 288 -pix_fmt yuv420p'.split(' '),
    ...'-vf scale=out_color_matrix=bt709:out_range=tv -colorspace bt709 -color_primaries bt709'.split(' '),
    ...'-color_trc bt709 -movflags +faststart'.split(' '),
    output,
  ],
  { stdio: ['pipe', 'inherit', 'inherit'] },
)
for (let frame = 0; frame < FRAMES; frame++) {
  if (!film.stdin.write(draw(frame / FRAMES))) await once(film.stdin, 'drain')
}
film.stdin.end()
await once(film, 'close')

/** The frame at a moment between 0 and 1. */
function draw(moment) {
  const frame = Buffer.from(still)
  for (let y = SHORE + 1; y < SIZE; y++) {
    const depth = (y - SHORE) / (SIZE - SHORE)
    // Far waves are flat and close together, near ones high and wide.
    const distance = 1 / (depth + 0.09)
    const reach = (0.0005 + depth ** 0.8 * 0.009) * SIZE
    for (let x = 0; x < SIZE; x++) {
      const at = y * SIZE + x
      const cover = bank[at * 4 + 3] / 255
      if (cover === 1) continue
      let heave = 0
      for (const { passes, across, away, height } of WAVES) {
        const place = ((x / SIZE - 0.5) * across + away * 0.55) * distance
        heave += height * Math.sin(2 * Math.PI * passes * moment + place)
      }
      const fromX = x + heave * reach * 0.35
      const fromY = Math.max(y + heave * reach, SHORE + 1)
      // Crests catch a little of the sky's light.
      const light = 1 + Math.max(0, heave - 0.7) * 0.07
      for (let part = 0; part < 3; part++) {
        const water = Math.min(255, sample(fromX, fromY, part) * light)
        frame[at * 3 + part] = water * (1 - cover) + bank[at * 4 + part] * cover
      }
    }
  }
  return frame
}

/** The scene behind the bank, without any waves. */
function drawStill() {
  const frame = Buffer.alloc(SIZE * SIZE * 3)
  for (let at = 0; at < SIZE * SIZE; at++) {
    const cover = bank[at * 4 + 3] / 255
    for (let part = 0; part < 3; part++)
      frame[at * 3 + part] = scene[at * 4 + part] * (1 - cover) + bank[at * 4 + part] * cover
  }
  return frame
}

/** Between the four nearest points of the scene. */
function sample(x, y, part) {
  const left = Math.min(SIZE - 2, Math.max(0, Math.floor(x)))
  const top = Math.min(SIZE - 2, Math.max(0, Math.floor(y)))
  const right = Math.min(1, Math.max(0, x - left))
  const down = Math.min(1, Math.max(0, y - top))
  const at = (top * SIZE + left) * 4 + part
  const upper = scene[at] * (1 - right) + scene[at + 4] * right
  const lower = scene[at + SIZE * 4] * (1 - right) + scene[at + SIZE * 4 + 4] * right
  return upper * (1 - down) + lower * down
}

/** Red, green, blue and cover of every point, as the browser draws the pictures. */
async function pixelsOf(pictures) {
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium-headless-shell',
  })
  const page = await browser.newPage()
  const drawn = []
  for (const svg of pictures) {
    const text = await page.evaluate(
      async ([svg, size]) => {
        const image = new Image(size, size)
        image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
        await image.decode()
        const canvas = new OffscreenCanvas(size, size).getContext('2d')
        canvas.drawImage(image, 0, 0, size, size)
        const { data } = canvas.getImageData(0, 0, size, size)
        let text = ''
        for (let at = 0; at < data.length; at += 30_000)
          text += String.fromCharCode(...data.subarray(at, at + 30_000))
        return btoa(text)
      },
      [svg, SIZE],
    )
    drawn.push(Buffer.from(text, 'base64'))
  }
  await browser.close()
  return drawn
}
