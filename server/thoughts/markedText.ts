import type { RecordingTag } from '../../www/js/clientservices/thoughts/thought.ts'

/**
 * Reads a text with its thinking traps, and maybe kinder words for them:
 * `I {always fail|overgeneralizing|sometimes struggle} at work`. Tags count words from 0.
 */
export function markedText(text: string) {
  const words: string[] = []
  const reframed: string[] = []
  const traps: RecordingTag[] = []
  const analysis: RecordingTag[] = []
  for (const part of text.split(/\s*({[^}]*})\s*/).filter(Boolean)) {
    const [passage = '', tagString, kinder] = part.replace(/[{}]/g, '').split('|')
    const marked = passage.split(' ')
    if (tagString) {
      const trap = { tagString, tagTypeString: 'negative' as const, tagSpan: marked.length }
      traps.push({ ...trap, tagTime: words.length })
      analysis.push({ ...trap, tagTime: reframed.length, replaced: true })
    }
    words.push(...marked)
    reframed.push(...marked)
    if (!kinder) continue
    const added = kinder.split(' ')
    analysis.push({ tagTypeString: 'positive', tagTime: reframed.length, tagSpan: added.length })
    reframed.push(...added)
  }
  return { notes: words.join(' '), traps, reframed: `${reframed.join(' ')} `, analysis }
}
