// Speaks the recordings anew after a change of their texts: node server/collections/media/speak.mjs [name …]
// Needs the programs flite and ffmpeg. A recording under the same name can replace each of them.
import { speak } from '../../../scripts/speech.mjs'
import { recordings } from '../recordings.ts'

const wanted = process.argv.slice(2)
for (const [name, paragraphs] of Object.entries(recordings)) {
  if (wanted.length > 0 && !wanted.includes(name)) continue
  const file = new URL(`${name}.mp3`, import.meta.url).pathname
  speak({ paragraphs, pause: 1.4, before: 1.5, after: 4, file })
}
