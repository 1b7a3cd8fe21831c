// Makes the films: a small loop for each theme behind the pages, and those of the video exercises.
// Needs Chromium and ffmpeg: node server/relax/media/renderFilms.mjs [name …]
import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from '@playwright/test'

const WIDTH = 480
const HEIGHT = 960
const SECONDS = 8
const RATE = 15

/** From the back to the front. What each layer takes stands at its painter in `painters`. */
const themes = {
  alpinelake: [
    ['sky', '#4f86a8', '#a9cbd3', '#e7dcc8'],
    ['ridge', 0.36, 0.2, '#7f9fb4', 3],
    ['ridge', 0.44, 0.12, '#4d7a85', 8],
    ['water', 0.52, '#3f8391', '#0f3f50'],
    ['trees', 1.02, '#0d2f38', 9, 5],
  ],
  mountainpeak: [
    ['sky', '#27507c', '#7fa8c6', '#f0c9a8'],
    ['disc', 0.7, 0.24, 0.05, '#fff1d6'],
    ['clouds', 0.42, '#ffffff', 6, 2],
    ['ridge', 0.46, 0.36, '#5c7f9c', 12],
    ['ridge', 0.66, 0.2, '#345a76', 4],
    ['clouds', 0.74, '#dfeaf0', 7, 9],
    ['ridge', 0.86, 0.12, '#17394c', 6],
  ],
  forestcreek: [
    ['sky', '#93b48c', '#5c8a66', '#27513f'],
    ['trees', 0.62, '#4b7a5b', 16, 2],
    ['trees', 0.74, '#2d5c47', 11, 7],
    ['water', 0.74, '#5d9a8c', '#1a4a44'],
    ['trees', 1.04, '#0f3029', 7, 4],
    ['dots', 26, 'rise', '#f6f3c4', 2, 0.5],
  ],
  overearth: [
    ['sky', '#02060f', '#040b1c', '#071428'],
    ['stars', 150],
    ['planet', '#1f6ea0', '#0a2a4d'],
  ],
  nightsky: [
    ['sky', '#071226', '#11284a', '#2b4d6b'],
    ['stars', 190],
    ['disc', 0.26, 0.2, 0.035, '#f4efd9'],
    ['ridge', 0.8, 0.14, '#0e2438', 5],
    ['trees', 1.0, '#06131f', 13, 3],
  ],
  citylights: [
    ['sky', '#0d1834', '#39386a', '#8b5874'],
    ['town', 0.62, '#1d2446', 4],
    ['town', 0.74, '#0f1530', 9],
    ['water', 0.82, '#29305c', '#0a0f24'],
    ['dots', 16, 'glow', '#ffc98a', 12, 0.35],
  ],
  tropical: [
    ['sky', '#2c93b8', '#8fd3d2', '#fbe6bd'],
    ['disc', 0.66, 0.3, 0.05, '#fff7dc'],
    ['clouds', 0.28, '#ffffff', 5, 3],
    ['ridge', 0.5, 0.06, '#3f8f86', 9],
    ['water', 0.52, '#35b4b4', '#0b6a86'],
    ['beach', 0.9, '#ecd6a4'],
  ],
  ocean2: [
    ['sky', '#3d79ad', '#7fb1d0', '#c9e0e4'],
    ['clouds', 0.2, '#ffffff', 6, 5],
    ['water', 0.42, '#3c86b4', '#08375c'],
  ],
  ocean: [
    ['sky', '#3b4a80', '#c9748a', '#ffc07a'],
    ['disc', 0.5, 0.43, 0.08, '#ffe9b8'],
    ['clouds', 0.24, '#f5a39a', 6, 8],
    ['water', 0.48, '#c9756f', '#1c2c54'],
  ],
  forest: [
    ['sky', '#b6cf9e', '#6fa077', '#2f6350'],
    ['trees', 0.6, '#5f9070', 15, 6],
    ['trees', 0.72, '#35684f', 9, 1],
    ['falls', 0.42, 0.58, 0.5, 0.74, '#d8ece4'],
    ['water', 0.72, '#6fa99a', '#1d5148'],
    ['trees', 1.05, '#123a30', 5, 8],
  ],
  clouds: [
    ['sky', '#3f7db4', '#8ebbdc', '#e3eef2'],
    ['clouds', 0.2, '#ffffff', 7, 1],
    ['clouds', 0.48, '#f4f8fa', 8, 4],
    ['clouds', 0.78, '#ffffff', 9, 7],
  ],
  campfire: [
    ['sky', '#070d1a', '#101a2b', '#2a1c1c'],
    ['stars', 70],
    ['trees', 0.74, '#0b1420', 13, 4],
    ['fire', 0.5, 0.84],
    ['dots', 44, 'rise', '#ffb163', 2.2, 0.9],
  ],
  mountains: [
    ['sky', '#6c8fae', '#c0cfd2', '#f3dfc6'],
    ['ridge', 0.34, 0.2, '#a3b6c2', 7],
    ['ridge', 0.48, 0.18, '#7897a4', 2],
    ['clouds', 0.56, '#eef3f2', 6, 6],
    ['ridge', 0.64, 0.16, '#4c7580', 5],
    ['ridge', 0.82, 0.14, '#25505a', 9],
  ],
  pond: [
    ['water', 0, '#5f9c94', '#123f49'],
    ['rings', 7, '#d4efe8'],
    ['leaves', 12, '#3f7d55'],
  ],
  summernight: [
    ['sky', '#22305e', '#7a5a8c', '#e59a7c'],
    ['stars', 60],
    ['ridge', 0.7, 0.1, '#3b3a62', 4],
    ['grass', 0.86, '#15203a'],
    ['dots', 30, 'glow', '#fff3a0', 3, 0.9],
  ],
  waterfall: [
    ['sky', '#9fc3bd', '#5e918a', '#2a5a5a'],
    ['ridge', 0.3, 0.12, '#3f7570', 3],
    ['wall', 0.26, '#2c5b58'],
    ['falls', 0.34, 0.66, 0.28, 0.8, '#e6f4f2'],
    ['water', 0.8, '#6aa8a6', '#164749'],
    ['clouds', 0.82, '#e6f4f2', 4, 2],
  ],
  thunderstorm: [
    ['sky', '#1a2433', '#34465a', '#5a6a74'],
    ['glow', '#b9cbe4'],
    ['clouds', 0.12, '#3d4d60', 8, 3],
    ['clouds', 0.26, '#2d3b4d', 8, 7],
    ['ridge', 0.76, 0.12, '#1b2a38', 6],
    ['water', 0.84, '#33485a', '#101b28'],
    ['dots', 130, 'fall', '#c4d6e4', 1, 0.4],
  ],
  field: [
    ['sky', '#6fa3c8', '#c6dbd4', '#f6e3b4'],
    ['clouds', 0.22, '#ffffff', 5, 6],
    ['ridge', 0.62, 0.08, '#8fb07f', 2],
    ['grass', 0.7, '#b79c4e'],
    ['grass', 0.84, '#87743a'],
  ],
  lake: [
    ['sky', '#5a7fae', '#d9a9a8', '#fbd9ae'],
    ['ridge', 0.46, 0.1, '#7f7fa0', 8],
    ['trees', 0.54, '#3d5570', 24, 6],
    ['water', 0.54, '#b58f9c', '#20405e'],
    ['mist', 0.56, '#ffffff'],
  ],
  reef: [
    ['water', 0, '#2fa3c0', '#06385c'],
    ['rays', '#d5fbff'],
    ['coral', '#d96f6a', 3],
    ['coral', '#7a4f9c', 8],
    ['fish', 11, '#ffcf5a'],
    ['dots', 34, 'rise', '#e6fbff', 2.4, 0.5],
  ],
  flowers: [
    ['sky', '#8fb8d8', '#d6e6dc', '#cfe0b0'],
    ['grass', 0.6, '#7ba35f'],
    ['blooms', 26, ['#f2a0b8', '#ffffff', '#f7cf62', '#b59ae0']],
    ['dots', 14, 'glow', '#ffffff', 3, 0.5],
  ],
  // Only in an exercise:
  rain: [
    ['sky', '#3d5668', '#6f8a96', '#a3b2b4'],
    ['ridge', 0.44, 0.12, '#5c7885', 5],
    ['trees', 0.55, '#2f4c58', 22, 3],
    ['water', 0.55, '#688490', '#1f3c4a'],
    ['rings', 12, '#dbe8ec', 0.58],
    ['dots', 110, 'fall', '#dfeaf0', 1, 0.4],
  ],
}

/** Films that are watched, with a sound of the app. */
const exercises = {
  'rain-on-the-lake': { theme: 'rain', sound: 'RooftopRain' },
  'an-evening-by-the-fire': { theme: 'campfire', sound: 'Campfire' },
}
const EXERCISE_LOOPS = 8

const here = new URL('.', import.meta.url).pathname
const wanted = process.argv.slice(2)
const work = mkdtempSync(join(tmpdir(), 'films-'))
mkdirSync(join(here, 'backgrounds'), { recursive: true })
const browser = await chromium.launch({
  executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium-headless-shell',
})
const page = await browser.newPage()
await page.evaluate(preparePainting, { WIDTH, HEIGHT })

for (const [name, layers] of Object.entries(themes)) {
  const exercise = Object.entries(exercises).find(([, { theme }]) => theme === name)
  if (wanted.length > 0 && !wanted.includes(name)) continue
  // What is watched for a minute is eight loops in one file.
  const quality = exercise ? 34 : 31
  const film = name === 'rain' ? join(work, 'rain.mp4') : join(here, 'backgrounds', `${name}.mp4`)
  await render(layers, film, quality)
  if (exercise) addSound(film, exercise[1].sound, join(here, `${exercise[0]}.mp4`))
}
await browser.close()
rmSync(work, { recursive: true })

async function render(layers, film, quality) {
  const frames = []
  for (let frame = 0; frame < SECONDS * RATE; frame++) {
    const picture = await page.evaluate(
      ([layers, moment]) => globalThis.paint(layers, moment),
      [layers, frame / (SECONDS * RATE)],
    )
    frames.push(Buffer.from(picture.split(',')[1], 'base64'))
  }
  execFileSync(
    'ffmpeg',
    [
      ...['-v', 'error', '-y', '-f', 'image2pipe', '-c:v', 'mjpeg', '-r', String(RATE), '-i', '-', '-an'],
      ...[
        '-c:v',
        'libx264',
        '-profile:v',
        'main',
        '-preset',
        'slow',
        '-crf',
        String(quality),
        '-pix_fmt',
        'yuv420p',
      ],
      ...['-vf', 'scale=out_range=tv', '-movflags', '+faststart', film],
    ],
    { input: Buffer.concat(frames) },
  )
}

function addSound(film, sound, output) {
  const loop = new URL(`../../../www/public/img/background-sounds/${sound}.ogg`, import.meta.url).pathname
  const seconds = EXERCISE_LOOPS * SECONDS
  const joined = join(work, 'sound.wav')
  // The loops carry their own fades: each begins two seconds before the last one ends.
  const starts = Array.from({ length: Math.ceil(seconds / 20) + 1 }, (_, index) => index * 20_000)
  const filter = `${starts.map((start, index) => `[${index}]adelay=${start}[s${index}]`).join(';')};${starts
    .map((_, index) => `[s${index}]`)
    .join('')}amix=inputs=${starts.length}:normalize=0,afade=out:st=${seconds - 4}:d=4`
  execFileSync('ffmpeg', [
    ...['-v', 'error', '-y', ...starts.flatMap(() => ['-i', loop]), '-filter_complex', filter],
    ...['-t', String(seconds), joined],
  ])
  writeFileSync(join(work, 'loops.txt'), `file '${film}'\n`.repeat(EXERCISE_LOOPS))
  execFileSync('ffmpeg', [
    ...['-v', 'error', '-y', '-f', 'concat', '-safe', '0', '-i', join(work, 'loops.txt'), '-i', joined],
    ...['-c:v', 'copy', '-c:a', 'aac', '-ac', '1', '-ar', '24000', '-b:a', '32k', '-shortest'],
    ...['-movflags', '+faststart', output],
  ])
}

/** Runs in the page. Everything moves a whole number of times, so that the last frame meets the first. */
function preparePainting({ WIDTH: W, HEIGHT: H }) {
  const canvas = document.createElement('canvas')
  canvas.width = W
  canvas.height = H
  const pen = canvas.getContext('2d')
  const TURN = 2 * Math.PI
  const wave = (moment, passes = 1, shift = 0) => Math.sin(TURN * (passes * moment + shift))
  /** The same numbers for each frame. */
  const dice = (seed) => () => {
    seed = (seed * 16_807 + 11) % 2_147_483_647
    return (seed % 100_000) / 100_000
  }
  const gradient = (from, to, ...colors) => {
    const shades = pen.createLinearGradient(0, from, 0, to)
    colors.forEach((color, index) => shades.addColorStop(index / (colors.length - 1), color))
    return shades
  }
  const glowing = (x, y, size, color, strength) => {
    const light = pen.createRadialGradient(x, y, 0, x, y, size)
    light.addColorStop(0, color)
    light.addColorStop(1, `${color}00`)
    pen.globalAlpha = strength
    pen.fillStyle = light
    pen.fillRect(x - size, y - size, 2 * size, 2 * size)
    pen.globalAlpha = 1
  }
  const circle = (x, y, size) => {
    pen.beginPath()
    pen.arc(x, y, size, 0, TURN)
    pen.fill()
  }
  const shape = (heightAt, color) => {
    pen.fillStyle = color
    pen.beginPath()
    pen.moveTo(0, H)
    for (let x = 0; x <= W; x += 3) pen.lineTo(x, heightAt(x / W) * H)
    pen.lineTo(W, H)
    pen.fill()
  }

  const painters = {
    sky(_, ...colors) {
      pen.fillStyle = gradient(0, H * 0.8, ...colors)
      pen.fillRect(0, 0, W, H)
    },
    disc(moment, x, y, size, color) {
      glowing(x * W, y * H, size * H * 5, color, 0.45 + 0.08 * wave(moment))
      pen.fillStyle = color
      circle(x * W, y * H, size * H)
    },
    glow: (moment, color) => glowing(W * 0.6, H * 0.2, H * 0.5, color, 0.5 * Math.max(0, wave(moment)) ** 6),
    stars(moment, count) {
      const next = dice(41)
      pen.fillStyle = '#ffffff'
      for (let each = 0; each < count; each++) {
        const [x, y, size, shift] = [next(), next() ** 1.4, next(), next()]
        pen.globalAlpha = 0.35 + 0.3 * size + 0.3 * wave(moment, 1 + (each % 3), shift)
        circle(x * W, y * H * 0.8, 0.5 + size)
      }
      pen.globalAlpha = 1
    },
    ridge(_, top, height, color, seed) {
      const next = dice(seed * 977)
      const shifts = Array.from({ length: 6 }, next)
      const heightAt = (x) =>
        shifts.reduce((total, shift, index) => {
          const peaks = 1.2 * 1.9 ** index
          return total + Math.abs(Math.sin(Math.PI * (peaks * x + shift))) / 2 ** index
        }, 0) / 1.97
      shape((x) => top + height * (0.5 - heightAt(x)), color)
    },
    wall: (_, top, color) => shape((x) => top + 0.02 * Math.sin(x * 21) + 0.012 * Math.sin(x * 53), color),
    beach: (moment, top, color) => shape((x) => top + 0.05 * (1 - x) + 0.006 * wave(moment, 1, x), color),
    water(moment, top, near, far) {
      pen.fillStyle = gradient(top * H, H, near, far)
      pen.fillRect(0, top * H, W, H)
      const next = dice(77)
      pen.fillStyle = '#ffffff'
      for (let each = 0; each < 130; each++) {
        const [depth, place, shift] = [next(), next(), next()]
        const length = (12 + 90 * depth) * (0.7 + 0.3 * wave(moment, 2, shift))
        pen.globalAlpha = (0.05 + 0.1 * depth) * (0.6 + 0.4 * wave(moment, 1 + (each % 2), shift))
        const x = place * W * 1.2 - 40 + 10 * wave(moment, 1, shift)
        pen.beginPath()
        pen.ellipse(
          x,
          (top + (1 - top) * depth ** 1.6) * H + 2 * wave(moment, 1, place),
          length,
          0.8 + 2.4 * depth,
          0,
          0,
          TURN,
        )
        pen.fill()
      }
      pen.globalAlpha = 1
    },
    trees(moment, ground, color, count, seed) {
      const next = dice(seed * 131)
      pen.fillStyle = color
      for (let each = 0; each < count; each++) {
        const x = ((each + next()) / count) * W * 1.1 - W * 0.05
        const height = (0.12 + 0.13 * next()) * H * Math.min(1.6, 14 / count + 0.4)
        const lean = 1.5 * wave(moment, 1, next())
        pen.beginPath()
        for (let step = 0; step < 6; step++) {
          const [top, base] = [height * (1 - step / 6.5), height * (0.72 - step / 6.5)]
          const width = (height * (step + 1.2)) / 26
          pen.moveTo(x + (lean * top) / height, ground * H - top)
          pen.lineTo(x + width, ground * H - base)
          pen.lineTo(x - width, ground * H - base)
        }
        pen.fill()
        pen.fillRect(x - 1.5, ground * H - height * 0.1, 3, height * 0.1)
      }
      pen.fillRect(0, ground * H - 2, W, 4)
    },
    clouds(moment, middle, color, count, seed) {
      const next = dice(seed * 313)
      for (let each = 0; each < count; each++) {
        const [place, high, size] = [next(), next(), 0.6 + next()]
        const x = place * W + 16 * wave(moment, 1, place)
        for (let puff = 0; puff < 5; puff++)
          glowing(
            x + (puff - 2) * 42 * size,
            (middle + 0.12 * (high - 0.5)) * H + 12 * next(),
            74 * size,
            color,
            0.34,
          )
      }
    },
    mist: (moment, middle, color) => {
      for (let each = 0; each < 7; each++)
        glowing(each * 80 + 22 * wave(moment, 1, each / 7), middle * H, 90, color, 0.24)
    },
    dots(moment, count, way, color, size, strength) {
      const next = dice(count * 17)
      for (let each = 0; each < count; each++) {
        const [place, shift, large] = [next(), next(), next()]
        const passed = (moment * (way === 'fall' ? 6 + (each % 4) : 1 + (each % 2)) + shift) % 1
        const fading = Math.sin(Math.PI * passed)
        if (way === 'fall') {
          pen.globalAlpha = strength * (0.4 + 0.6 * large)
          pen.fillStyle = color
          pen.fillRect(place * W, passed * H * 1.1 - 30, size, 16 + 16 * large)
        } else if (way === 'rise') {
          const x = (0.5 + (place - 0.5) * (0.4 + 0.8 * passed)) * W + 8 * wave(moment, 2, shift)
          glowing(x, (0.9 - 0.8 * passed) * H, size * 2.4 * (0.5 + large), color, strength * fading)
        } else {
          const x = place * W + 14 * wave(moment, 1, shift)
          const y = (0.55 + 0.4 * next()) * H + 10 * wave(moment, 2, place)
          glowing(
            x,
            y,
            size * (2 + 2 * large),
            color,
            strength * (0.5 + 0.5 * wave(moment, 1 + (each % 2), shift)),
          )
        }
      }
      pen.globalAlpha = 1
    },
    planet(moment, near, far) {
      const [x, y, size] = [W * 0.5, H * 1.32, H * 0.72]
      glowing(x, y, size * 1.16, '#7cc8ff', 0.85)
      pen.fillStyle = gradient(y - size, H, near, far)
      circle(x, y, size)
      const next = dice(19)
      for (let each = 0; each < 60; each++) {
        const angle = -Math.PI * (0.3 + 0.4 * next())
        const distance = size * (0.72 + 0.26 * next())
        const light = 0.5 + 0.3 * wave(moment, 1, next())
        glowing(
          x + Math.cos(angle) * distance,
          y + Math.sin(angle) * distance,
          5 + 22 * next(),
          each % 3 ? '#ffffff' : '#ffd59a',
          light * 0.4,
        )
      }
    },
    town(moment, top, color, seed) {
      const next = dice(seed * 53)
      for (let x = 0; x < W;) {
        const [width, roof] = [26 + 34 * next(), (top - 0.16 * next()) * H]
        pen.fillStyle = color
        pen.fillRect(x, roof, width + 1, H)
        for (let y = roof + 10; y < H * 0.82; y += 13)
          for (let at = x + 5; at < x + width - 6; at += 10) {
            if (next() < 0.6) continue
            pen.globalAlpha = 0.5 + 0.25 * wave(moment, 1, next())
            pen.fillStyle = '#ffd491'
            pen.fillRect(at, y, 4, 6)
            pen.globalAlpha = 1
          }
        x += width
      }
    },
    falls(moment, left, right, top, bottom, color) {
      pen.fillStyle = color
      pen.globalAlpha = 0.5
      pen.fillRect(left * W, top * H, (right - left) * W, (bottom - top) * H)
      const next = dice(29)
      for (let each = 0; each < 90; each++) {
        const passed = (moment * (3 + (each % 3)) + next()) % 1
        pen.globalAlpha = 0.55 * Math.sin(Math.PI * passed)
        const x = (left + (right - left) * next()) * W
        pen.fillRect(x, (top + (bottom - top) * passed * 0.86) * H, 2 + 3 * next(), 0.14 * (bottom - top) * H)
      }
      pen.globalAlpha = 1
    },
    fire(moment, x, y) {
      glowing(x * W, y * H, W * 0.7, '#ff8a3c', 0.42 + 0.06 * wave(moment, 3))
      const flame = (color, size, passes) => {
        for (let each = -2; each <= 2; each++) {
          const height =
            size * (1 - 0.22 * Math.abs(each)) * (0.86 + 0.14 * wave(moment, passes + (each & 1), each / 5))
          const [middle, lean] = [x * W + each * size * 0.14, 6 * wave(moment, passes, each / 3)]
          pen.fillStyle = color
          pen.beginPath()
          pen.moveTo(middle - size * 0.16, y * H)
          pen.quadraticCurveTo(middle - size * 0.2, y * H - height * 0.5, middle + lean, y * H - height)
          pen.quadraticCurveTo(middle + size * 0.2, y * H - height * 0.5, middle + size * 0.16, y * H)
          pen.fill()
        }
      }
      flame('#e4572e', 150, 4)
      flame('#ff9a3c', 112, 5)
      flame('#ffe08a', 66, 6)
      pen.strokeStyle = '#2a1712'
      pen.lineWidth = 17
      pen.lineCap = 'round'
      for (const side of [-1, 1]) {
        pen.beginPath()
        pen.moveTo(x * W - side * 76, y * H + 14)
        pen.lineTo(x * W + side * 70, y * H - 6)
        pen.stroke()
      }
    },
    grass(moment, top, color) {
      shape((x) => top + 0.01 * Math.sin(x * 9), color)
      const next = dice(Math.round(top * 1000))
      pen.strokeStyle = color
      pen.lineWidth = 2
      for (let each = 0; each < 190; each++) {
        const [x, height, shift] = [next() * W, 22 + 46 * next(), next()]
        const lean = 9 * wave(moment, 1, x / W) + 8 * (shift - 0.5)
        pen.beginPath()
        pen.moveTo(x, top * H + 10)
        pen.quadraticCurveTo(x, top * H - height * 0.5, x + lean, top * H - height)
        pen.stroke()
      }
    },
    blooms(moment, count, colors) {
      const next = dice(61)
      const places = Array.from({ length: count }, () => [next(), next(), next()]).sort(
        (one, other) => one[1] - other[1],
      )
      places.forEach(([place, depth, shift], index) => {
        const size = 7 + 17 * depth
        const [x, y] = [place * W + (4 + 6 * depth) * wave(moment, 1, place), (0.62 + 0.36 * depth) * H]
        pen.strokeStyle = '#4f7a43'
        pen.lineWidth = 1 + 2 * depth
        pen.beginPath()
        pen.moveTo(place * W, y + size * 6)
        pen.quadraticCurveTo(place * W, y + size * 2, x, y)
        pen.stroke()
        pen.fillStyle = colors[index % colors.length]
        for (let petal = 0; petal < 6; petal++) {
          const angle = TURN * (petal / 6 + shift)
          circle(x + Math.cos(angle) * size * 0.62, y + Math.sin(angle) * size * 0.5, size * 0.46)
        }
        pen.fillStyle = '#e0a93a'
        circle(x, y, size * 0.34)
      })
    },
    rings(moment, count, color, top = 0) {
      const next = dice(83)
      pen.strokeStyle = color
      for (let each = 0; each < count; each++) {
        const [x, y, shift] = [next() * W, (top + (1 - top) * next()) * H, next()]
        for (const delay of [0, 0.14]) {
          const passed = (moment * (top ? 2 : 1) + shift - delay + 1) % 1
          pen.globalAlpha = 0.4 * (1 - passed) ** 2
          pen.lineWidth = 1.5
          pen.beginPath()
          pen.ellipse(x, y, 4 + passed * 90, 2 + passed * (top ? 22 : 52), 0, 0, TURN)
          pen.stroke()
        }
      }
      pen.globalAlpha = 1
    },
    leaves(moment, count, color) {
      const next = dice(37)
      for (let each = 0; each < count; each++) {
        const [place, high, size] = [next(), next(), 18 + 30 * next()]
        pen.fillStyle = color
        pen.beginPath()
        const [x, y] = [place * W + 4 * wave(moment, 1, place), high * H + 3 * wave(moment, 1, high)]
        pen.ellipse(x, y, size, size * 0.62, 0, 0.3 + place * 6, TURN + place * 6)
        pen.lineTo(x, y)
        pen.fill()
      }
    },
    rays(moment, color) {
      for (let each = 0; each < 6; each++) {
        pen.globalAlpha = 0.07 + 0.05 * wave(moment, 1 + (each % 2), each / 6)
        pen.fillStyle = gradient(0, H * 0.8, color, `${color}00`)
        pen.beginPath()
        const x = each * 90 - 20 + 10 * wave(moment, 1, each / 5)
        pen.moveTo(x, 0)
        pen.lineTo(x + 46, 0)
        pen.lineTo(x - 20, H * 0.8)
        pen.lineTo(x - 130, H * 0.8)
        pen.fill()
      }
      pen.globalAlpha = 1
    },
    coral(moment, color, seed) {
      const next = dice(seed * 71)
      pen.strokeStyle = color
      pen.lineCap = 'round'
      for (let each = 0; each < 16; each++) {
        const [x, height, lean] = [next() * W, (0.08 + 0.14 * next()) * H, (next() - 0.5) * 60]
        pen.lineWidth = 8 + 9 * next()
        pen.beginPath()
        pen.moveTo(x, H + 10)
        pen.quadraticCurveTo(x, H - height * 0.5, x + lean + 6 * wave(moment, 1, x / W), H - height)
        pen.stroke()
      }
    },
    fish(moment, count, color) {
      const next = dice(59)
      for (let each = 0; each < count; each++) {
        const [shift, high, size] = [next(), next(), 7 + 8 * next()]
        const way = each % 2 ? 1 : -1
        const x = ((((way * moment + shift) % 1) + 1) % 1) * (W + 80) - 40
        const y = (0.25 + 0.5 * high) * H + 10 * wave(moment, 2, shift)
        pen.fillStyle = color
        pen.beginPath()
        pen.ellipse(x, y, size * 1.6, size * 0.7, 0, 0, TURN)
        pen.fill()
        pen.beginPath()
        pen.moveTo(x - way * size * 1.3, y)
        pen.lineTo(x - way * size * 2.4, y - size * (0.7 + 0.2 * wave(moment, 8)))
        pen.lineTo(x - way * size * 2.4, y + size * (0.7 + 0.2 * wave(moment, 8)))
        pen.fill()
      }
    },
  }

  globalThis.paint = (layers, moment) => {
    for (const [kind, ...details] of layers) painters[kind](moment, ...details)
    return canvas.toDataURL('image/jpeg', 0.92)
  }
}
