// Heavy: import this file only from screens that load later.
import { Service, service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { AudioService } from './audioService.ts'
import { thinkingTraps } from './thinkingTraps.ts'
import type { RecordingTag, ThoughtRecord } from './thought.ts'
import { thoughtActivities, type ThoughtActivity, type ThoughtActivityKey } from './thoughtActivities.ts'
import { thoughtFlow, type WholeThoughtActivity } from './thoughtFlows.ts'
import type { ThoughtId } from './thoughtIds.ts'

const OLDER_TYPES: Record<string, ThoughtActivityKey> = {
  TEXT_DISTORTIONS: 'reframe',
  AUDIO_DISTORTIONS: 'reframe',
  TEXT_JOURNAL: 'journal',
  AUDIO_JOURNAL: 'journal',
}

/** What the thought screens share: the kinds of thought records, the thinking traps, what is being written. */
export class ThoughtsService extends Service {
  private readonly audio = service(AudioService)
  /** The list goes on there after a look at it. */
  lastRead: ThoughtId | undefined = undefined

  getThoughtActivities(): Record<ThoughtActivityKey, ThoughtActivity> {
    return thoughtActivities
  }

  getActivityByName(name: string): WholeThoughtActivity | undefined {
    const key = name === 'gratitude-journal' ? 'gratitude' : name
    return Object.hasOwn(thoughtActivities, key) ? thoughtFlow(key as ThoughtActivityKey) : undefined
  }

  /** The key of the kind that a thought belongs to. */
  getThoughtType({ thoughtType = 'JOURNAL' }: ThoughtRecord) {
    return OLDER_TYPES[thoughtType] ?? (thoughtType.toLowerCase() as ThoughtActivityKey)
  }

  /** Names the traps of a tag, always in the same order. */
  getRecordingTagDisplay(keys: readonly string[], tagType: RecordingTag['tagTypeString']) {
    const named = Object.entries(thinkingTraps).filter(([key]) => keys.includes(key))
    if (named.length > 0) return named.map(([, { label }]) => t(label)).join(', ')
    return t(tagType === 'negative' ? 'NEGATIVE_THOUGHT' : 'POSITIVE_THOUGHT')
  }

  /** The traps of several tags, each once. */
  getUniqueDistortions(tags: readonly RecordingTag[]) {
    return [...new Set(tags.flatMap(({ tagString = '' }) => tagString.split(/[,;]/)))]
  }

  /** What is written in a step before it is an answer. It stays with its thought until the step is done. */
  setThoughtText(id: ThoughtId, step: string, text: string) {
    this.audio.keepDraft(id, step, text)
  }

  getThoughtText(id: ThoughtId, step: string) {
    return this.audio.getThought(id)?.drafts?.[step]
  }
}
