// Speaks the journey's lessons anew after a change of their texts: node server/paths/media/speak.mjs [key …]
// Needs the programs flite and ffmpeg.
import { readFileSync } from 'node:fs'
import { speak } from '../../../scripts/speech.mjs'

const texts = JSON.parse(readFileSync(new URL('../../../www/i18n/en.json', import.meta.url), 'utf8'))
/** Seconds of silence after each sentence: most are to be listened to, one is to be done. */
const pauses = { LESSON_A_MINUTE_FOR_YOUR_SHOULDERS: 2.5 }

const wanted = process.argv.slice(2)
for (const [key, text] of Object.entries(texts)) {
  if (!key.startsWith('LESSON_') || (wanted.length > 0 && !wanted.includes(key))) continue
  const paragraphs = [...text.matchAll(/<p>(.*?)<\/p>/g)].map(([, paragraph]) => paragraph)
  const file = new URL(`${key.toLowerCase().replaceAll('_', '-')}.mp3`, import.meta.url).pathname
  speak({ paragraphs, pause: pauses[key] ?? 0.6, before: 1, after: 2, file })
}
