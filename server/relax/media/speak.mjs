// Speaks the narrations anew after a change of their texts: node server/relax/media/speak.mjs [name …]
// Needs the programs flite and ffmpeg. A recording under the same name can replace each of them.
import { speak } from '../../../scripts/speech.mjs'
import { narrations } from '../narrations.ts'

const wanted = process.argv.slice(2)
for (const { name, pause, paragraphs } of Object.values(narrations)) {
  if (wanted.length > 0 && !wanted.includes(name)) continue
  const file = new URL(`${name}.mp3`, import.meta.url).pathname
  speak({ paragraphs, pause, before: 3, after: 7, file })
}
