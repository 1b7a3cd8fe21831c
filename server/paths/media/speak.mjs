// Speaks the journey's lessons anew after a change of their texts: node server/paths/media/speak.mjs
// Needs the programs flite and ffmpeg.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const texts = JSON.parse(readFileSync(new URL('../../../www/i18n/en.json', import.meta.url), 'utf8'))
/** Seconds of silence after each sentence of a lesson. */
const lessons = { LESSON_THE_SMOKE_ALARM: 0.7, LESSON_A_MINUTE_FOR_YOUR_SHOULDERS: 3 }

for (const [key, pause] of Object.entries(lessons)) {
  const folder = mkdtempSync(join(tmpdir(), 'lesson-'))
  const sentences = texts[key].replace(/<[^>]+>/g, ' ').match(/[^.?:]+[.?:]/g)
  const files = sentences.map((sentence, index) => {
    const file = join(folder, `${index}.wav`)
    const voice = ['-voice', 'rms', '--setf', 'duration_stretch=1.2']
    execFileSync('flite', [...voice, '-t', sentence.trim(), '-o', file])
    return file
  })
  const list = join(folder, 'list.txt')
  writeFileSync(
    list,
    files
      .map((file) => {
        const padded = file.replace('.wav', '-padded.wav')
        execFileSync('ffmpeg', [
          '-v',
          'error',
          '-i',
          file,
          '-af',
          `apad=pad_dur=${pause}`,
          '-ar',
          '22050',
          padded,
        ])
        return `file '${padded}'`
      })
      .join('\n'),
  )
  const spoken = new URL(`${key.toLowerCase().replaceAll('_', '-')}.mp3`, import.meta.url)
  const softly = 'highpass=f=90,lowpass=f=7000,loudnorm=I=-20:TP=-2'
  execFileSync('ffmpeg', [
    ...['-v', 'error', '-y', '-f', 'concat', '-safe', '0', '-i', list, '-af', softly],
    ...['-ac', '1', '-ar', '22050', '-b:a', '32k', spoken.pathname],
  ])
}
