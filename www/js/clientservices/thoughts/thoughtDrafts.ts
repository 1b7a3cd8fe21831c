import type { SpokenFile, ThoughtRecord } from './thought.ts'
import type { ReplayState } from './voiceMarks.ts'

declare module '../core/drafts.ts' {
  interface DraftForms {
    /** One that is not finished, by its id: two tabs of a browser leave each other's alone. */
    [thought: `thought ${string}`]: ThoughtRecord
    /** The file that each kind of recording screen has spoken into, until a thought has it. */
    recordings: Partial<Record<string, SpokenFile>>
    /** What the member has marked in the spoken thought. */
    spokenMarks: ReplayState
  }
}
