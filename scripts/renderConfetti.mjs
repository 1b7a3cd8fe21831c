// Makes the pictures of first cards that have none of their own: drops, leaves and rings that drift down.
// Needs Chromium: node scripts/renderConfetti.mjs
import { chromium } from '@playwright/test'

const SIZE = 640
const folder = new URL('../www/public/img/paths/confetti/', import.meta.url).pathname

/** Three colours of the app's family for each picture. */
const palettes = [
  ['#1bc88c', '#90c7f9', '#ffc15e'],
  ['#5bdddf', '#6761a8', '#ff997d'],
  ['#ffc15e', '#ff8d6e', '#2ae2a2'],
  ['#58caf6', '#1bc88c', '#efedf9'],
  ['#6761a8', '#90c7f9', '#ffc15e'],
  ['#ff997d', '#ffc15e', '#5bdddf'],
  ['#2f96f4', '#5fe9c4', '#ff8d6e'],
]

const shapes = [
  (color) => `<path d="M0-26c13 17 20 27 20 38a20 20 0 0 1-40 0c0-11 7-21 20-38Z" fill="${color}"/>`,
  (color) => `<path d="M-24 0q24-26 48 0q-24 26-48 0Z" fill="${color}"/>`,
  (color) => `<circle r="13" fill="none" stroke="${color}" stroke-width="7"/>`,
  (color) => `<circle r="9" fill="${color}"/>`,
  (color) =>
    `<path d="M-26 0q9-14 18 0t18 0t18 0" fill="none" stroke="${color}" stroke-width="7" stroke-linecap="round"/>`,
]

let seed = 11
function random() {
  seed = (seed * 1_103_515_245 + 12_345) % 2_147_483_648
  return seed / 2_147_483_648
}

/** Close together at the top, fewer and fewer below, and none on top of another. */
function confetti(colors) {
  const places = []
  for (let tries = 0; tries < 900; tries++) {
    const [x, y] = [random() * SIZE, random() ** 1.5 * SIZE]
    const room = 62 + y * 0.09
    if (places.every((place) => Math.hypot(place.x - x, place.y - y) > room)) places.push({ x, y })
  }
  return places.map(({ x, y }, index) => {
    const shape = shapes[Math.floor(random() * shapes.length)](colors[index % 3])
    const look = `opacity="${(1 - (y / SIZE) * 0.65).toFixed(2)}"`
    const size = 0.7 + random() * 0.6
    return `<g transform="translate(${x} ${y}) rotate(${random() * 360}) scale(${size})" ${look}>${shape}</g>`
  })
}

const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })
const page = await browser.newPage({ viewport: { width: SIZE, height: SIZE } })
for (const [index, colors] of palettes.entries()) {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}">${confetti(colors).join('')}</svg>`
  await page.setContent(`<body style="margin:0">${drawing}</body>`)
  await page.screenshot({ path: `${folder}confetti-${index + 1}.png`, omitBackground: true })
}
await browser.close()
