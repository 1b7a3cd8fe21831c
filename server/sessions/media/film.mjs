// Makes the recordings of group sessions anew: node server/sessions/media/film.mjs [name …]
// Needs the programs flite, ffmpeg and Chromium. Prints when each slide begins: `recordings.ts` goes by it.
import { execFileSync, spawn } from 'node:child_process'
import { readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from '@playwright/test'
import { speak } from '../../../scripts/speech.mjs'
import { people } from '../../cast/people.ts'
import { portrait } from '../../cast/portrait.ts'
import { talks } from './talks.mjs'

const RATE = 12
const [WIDTH, HEIGHT] = [480, 640]
const MOUTH = 'M176 234c14 14 34 14 48 0'
const wanted = process.argv.slice(2)

const browser = await chromium.launch({
  executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium-headless-shell',
})
for (const talk of talks) if (!wanted.length || wanted.includes(talk.name)) await film(talk)
await browser.close()

async function film({ name, coach, voice, scene, slides }) {
  const sound = join(tmpdir(), `${name}.mp3`)
  const paragraphs = slides.map(([, words]) => words)
  const starts = speak({ paragraphs, pause: 0.45, before: 1.5, after: 2.5, voice, file: sound })
  console.log(name, starts.map((start) => start.toFixed(1)).join(' '))

  const page = await browser.newPage({ viewport: { width: WIDTH, height: HEIGHT } })
  await page.setContent(stage(coach, scene))
  await page.evaluate(() => document.fonts.ready)
  const file = new URL(`${name}.mp4`, import.meta.url).pathname
  const encoder = spawn(
    'ffmpeg',
    [
      ...[
        '-v',
        'error',
        '-y',
        '-f',
        'image2pipe',
        '-framerate',
        `${RATE}`,
        '-c:v',
        'mjpeg',
        '-i',
        '-',
        '-i',
        sound,
      ],
      ...['-c:v', 'libx264', '-pix_fmt', 'yuv420p', '-crf', '30', '-preset', 'slow', '-tune', 'animation'],
      ...[
        '-g',
        `${5 * RATE}`,
        '-movflags',
        '+faststart',
        '-c:a',
        'aac',
        '-ac',
        '1',
        '-b:a',
        '40k',
        '-shortest',
        file,
      ],
    ],
    { stdio: ['pipe', 'inherit', 'inherit'] },
  )
  const loudness = loudnessOf(sound)
  for (const [index, level] of loudness.entries()) {
    const time = index / RATE
    const slide = Math.max(
      0,
      starts.findLastIndex((start) => start - 0.6 <= time),
    )
    await page.evaluate(draw, {
      time,
      level,
      title: slides[slide][0],
      age: time - starts[slide] + 0.6,
      smile: MOUTH,
    })
    const picture = await page.screenshot({ type: 'jpeg', quality: 92 })
    if (!encoder.stdin.write(picture)) await new Promise((resolve) => encoder.stdin.once('drain', resolve))
  }
  encoder.stdin.end()
  await new Promise((resolve) => encoder.on('close', resolve))
  await page.close()
  rmSync(sound)
}

/** Of each picture, from 0 to 1. */
function loudnessOf(sound) {
  const rate = 12_000
  const raw = execFileSync(
    'ffmpeg',
    ['-v', 'error', '-i', sound, '-f', 's16le', '-ar', `${rate}`, '-ac', '1', '-'],
    { maxBuffer: 50_000_000 },
  )
  const length = rate / RATE
  return Array.from({ length: Math.floor(raw.length / 2 / length) }, (_, index) => {
    let sum = 0
    for (let at = 0; at < length; at++) sum += raw.readInt16LE(2 * (index * length + at)) ** 2
    return Math.min(1, Math.sqrt(sum / length) / 11_000)
  })
}

function stage(coach, scene) {
  const { look } = people.find(({ firstName }) => firstName === coach).work
  const read = (path, encoding) => readFileSync(new URL(`../../../www/${path}`, import.meta.url), encoding)
  const drawing = portrait(look)
    .replace(/<rect[^>]*>/, '')
    .replace(`<path d="${MOUTH}"`, `<path id="mouth" d="${MOUTH}"`)
    .replaceAll('<circle', '<circle class="eye"')
  return `<style>
    @font-face { font-family: Figtree; font-weight: 300 900;
      src: url(data:font/woff2;base64,${read('fonts/figtree-latin.woff2', 'base64')}) }
    body { margin: 0; overflow: hidden; font-family: Figtree; background: #10303c }
    #scene { position: absolute; inset: -20px; }
    #scene svg { width: 100%; height: 100% }
    #shade { position: absolute; inset: 0; background: linear-gradient(rgb(8 32 42 / 62%), rgb(8 32 42 / 10%) 60%) }
    h1 { position: absolute; inset: 64px 40px auto; margin: 0; color: white; font-size: 46px; font-weight: 700;
      line-height: 1.12; letter-spacing: -.02em; text-align: center; text-wrap: balance }
    #coach { position: absolute; left: 30px; bottom: -14px; width: 420px }
    .eye { transform-box: fill-box; transform-origin: center }
  </style>
  <div id="scene">${read(`img/scenes/${scene}.svg`, 'utf8').replace('<svg', '<svg preserveAspectRatio="xMidYMid slice"')}</div>
  <div id="shade"></div><h1></h1><div id="coach">${drawing}</div>`
}

/** Runs in the page. */
function draw({ time, level, title, age, smile }) {
  const [heading, coach, scene] = ['h1', '#coach', '#scene'].map((name) => document.querySelector(name))
  const arrival = Math.min(1, Math.max(0, age) / 0.5)
  heading.textContent = title
  heading.style.opacity = arrival
  heading.style.transform = `translateY(${12 * (1 - arrival) ** 2}px)`
  scene.style.transform = `translateX(${12 * Math.sin(time / 9)}px)`
  coach.style.transform = `translateY(${3 * Math.sin(time * 1.3)}px) rotate(${1.2 * Math.sin(time * 0.7)}deg)`
  const open = Math.round(level * 4) * 4
  const mouth = document.querySelector('#mouth')
  mouth.setAttribute('d', open ? `M180 230c12 5 28 5 40 0c-4 ${open + 12} -36 ${open + 12} -40 0z` : smile)
  mouth.setAttribute('fill', open ? '#7a2f36' : 'none')
  const isBlinking = time % 3.7 < 0.12
  for (const eye of document.querySelectorAll('.eye')) eye.style.transform = `scaleY(${isBlinking ? 0.1 : 1})`
}
