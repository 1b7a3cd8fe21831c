// Speaks the first member's thoughts anew after a change of their words: node server/thoughts/sounds/speak.mjs
// Needs the programs festival (with the voice festvox-us-slt-hts) and ffmpeg. Prints how long each speech is, and
// the second in which each sentence begins: both stand beside the words.
import { execFileSync } from 'node:child_process'
import { spokenThoughts } from '../firstSounds.ts'

const RATE = 24_000
const VOICE = "(voice_cmu_us_slt_arctic_hts) (Parameter.set 'Duration_Stretch 1.08)"
const PAUSE = 0.45
const raw = ['-f', 's16le', '-ac', '1', '-ar', `${RATE}`]
const large = { maxBuffer: 50_000_000 }

for (const { name, sentences } of spokenThoughts.flatMap(({ speeches }) => speeches)) {
  const parts = []
  const begins = []
  const seconds = () => Buffer.concat(parts).length / 2 / RATE
  for (const sentence of sentences) {
    parts.push(Buffer.alloc(Math.round(PAUSE * RATE) * 2))
    begins.push(seconds().toFixed(1))
    const words = execFileSync('text2wave', ['-eval', VOICE], { input: sentence, ...large })
    parts.push(execFileSync('ffmpeg', ['-v', 'error', '-i', '-', ...raw, '-'], { input: words, ...large }))
  }
  const file = new URL(`${name}.m4a`, import.meta.url).pathname
  const sound = ['-af', 'highpass=f=90,lowpass=f=7000,volume=3dB,alimiter=limit=0.8:level=0']
  const format = ['-c:a', 'aac', '-b:a', '32k', '-movflags', '+faststart', '-map_metadata', '-1']
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...raw, '-i', '-', ...sound, ...format, file], {
    input: Buffer.concat(parts),
  })
  console.log(name, seconds().toFixed(1), begins.join(' '))
}
