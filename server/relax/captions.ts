import { addressOf } from '../ground/addresses.ts'
import { Refusal } from '../ground/refusal.ts'
import { languages, translated } from '../translations/translate.ts'

/** What is heard in the films, for who cannot hear it. */
export const captions: Record<string, { caption: string }> = {
  'rain-on-the-lake': { caption: '[Rain falls on the water]' },
  'an-evening-by-the-fire': { caption: '[The fire crackles]' },
}

/** As a video host names them beside a film. */
export function textTracks(film: string) {
  if (!Object.hasOwn(captions, film)) return []
  return languages.map((language) => {
    const srclang = language.replace('_', '-')
    const label = new Intl.DisplayNames(srclang, { type: 'language' }).of(srclang)
    return { kind: 'captions', src: addressOf(`/media/captions/${film}/${language}`), srclang, label }
  })
}

export function captionsFile(film: string, language: string) {
  if (!Object.hasOwn(captions, film)) throw new Refusal(404)
  return `WEBVTT\n\n00:00.000 --> 59:59.000\n${translated(captions[film]!, language).caption}\n`
}
