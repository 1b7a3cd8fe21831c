// Heavy: import this file only from screens that load later.
import type { StateName } from '../../app.routes.ts'
import type { TextKey } from '../../texts.ts'
import { thoughtActivities, type ThoughtActivity, type ThoughtActivityKey } from './thoughtActivities.ts'

/** How a kind of thought record is written, step by step. */
export interface ThoughtFlow {
  /** Says what the kind is for, where it is chosen. */
  description: TextKey
  completionTitle: TextKey
  /** The screen that sums up a finished one. */
  completionRoute: StateName
  /** In which order that screen shows what was written. */
  recordingOrder: RecordingType[]
  options?: ThoughtActivityOption[]
  steps: ThoughtActivityStep[]
}

export interface ThoughtActivityOption {
  name: TextKey
  /** `cycle` leaves the last step out. */
  value: 'cycle' | 'evidence' | 'text' | 'voice'
}

export type RecordingType =
  'event' | 'thoughts' | 'feelings' | 'thought' | 'pattern' | 'analysis' | 'journal' | 'evidence'

export interface ThoughtActivityStep {
  /** What the step writes, or goes on with where an earlier one has the same type. */
  type: RecordingType
  route: StateName
  name: TextKey
  description: TextKey
  byline?: TextKey
  /** Said to screen readers in place of the byline. */
  bylineAria?: TextKey
  example?: TextKey
  forExample?: TextKey
  againstExample?: TextKey
  hints?: { keys: TextKey[] }
}

const evidenceExamples = {
  forExample: 'THE_EVIDENCE_FOR_EXAMPLE',
  againstExample: 'THE_EVIDENCE_AGAINST_EXAMPLE',
} as const

const textOrVoice: ThoughtActivityOption[] = [
  { name: 'INPUT_OPTION_TEXT', value: 'text' },
  { name: 'INPUT_OPTION_VOICE', value: 'voice' },
]

// prettier-ignore
export const thoughtFlows: Record<ThoughtActivityKey, ThoughtFlow> = {
  basic: {
    description: 'THOUGHTS_ACTIVITY_BASIC_DESC',
    completionTitle: 'THOUGHTS_ACTIVITY_BASIC_SUMMARY',
    completionRoute: 'app.thought-completed',
    recordingOrder: ['event', 'thoughts', 'feelings'],
    options: [
      { name: 'THE_CYCLE', value: 'cycle' },
      { name: 'THE_CYCLE_AND_EVIDENCE', value: 'evidence' },
    ],
    steps: [
      { type: 'event', route: 'app.generictextthoughts', name: 'THE_EVENT', description: 'THE_EVENT_DESCRIPTION', byline: 'THE_EVENT_BYLINE', example: 'THE_EVENT_EXAMPLE' },
      { type: 'thoughts', route: 'app.generictextthoughts', name: 'YOUR_THOUGHTS', description: 'YOUR_THOUGHTS_DESCRIPTION', byline: 'YOUR_THOUGHTS_BYLINE', example: 'YOUR_THOUGHTS_EXAMPLE' },
      { type: 'feelings', route: 'app.generictextthoughts', name: 'YOUR_FEELINGS', description: 'YOUR_FEELINGS_DESCRIPTION', byline: 'YOUR_FEELINGS_BYLINE', example: 'YOUR_FEELINGS_EXAMPLE' },
      { type: 'feelings', route: 'app.evidencetextthoughts', name: 'THE_EVIDENCE', description: 'THE_EVIDENCE_DESCRIPTION', byline: 'THE_EVIDENCE_BYLINE', ...evidenceExamples },
    ],
  },
  traps: {
    description: 'THOUGHTS_ACTIVITY_TRAPS_DESC',
    completionTitle: 'THOUGHTS_ACTIVITY_TRAPS_SUMMARY',
    completionRoute: 'app.traps-completed',
    recordingOrder: ['thought', 'pattern'],
    steps: [
      { type: 'thought', route: 'app.generictextthoughts', name: 'THE_THOUGHT', description: 'THE_THOUGHT_DESCRIPTION', byline: 'THE_THOUGHT_BYLINE', example: 'THE_THOUGHT_EXAMPLE' },
      { type: 'thought', route: 'app.distortedtextthoughts', name: 'THE_THINKING_TRAP', description: 'THE_THINKING_TRAP_DESCRIPTION', byline: 'THE_THINKING_TRAP_BYLINE', example: 'THE_THINKING_TRAP_EXAMPLE',
        hints: { keys: ['DISTORTED_TEXT_THOUGHT_HINT_ONE', 'DISTORTED_TEXT_THOUGHT_HINT_TWO', 'DISTORTED_TEXT_THOUGHT_HINT_THREE'] } },
      { type: 'pattern', route: 'app.distortedtextpatterns', name: 'THE_PATTERN', description: 'THE_PATTERN_DESCRIPTION', byline: 'THE_PATTERN_BYLINE', example: 'THE_PATTERN_EXAMPLE' },
    ],
  },
  reframe: {
    description: 'THOUGHTS_ACTIVITY_REFRAME_DESC',
    completionTitle: 'THOUGHTS_ACTIVITY_REFRAME_SUMMARY',
    completionRoute: 'app.reframe-completed',
    recordingOrder: ['thought', 'analysis'],
    options: textOrVoice,
    steps: [
      { type: 'thought', route: 'app.generictextthoughts', name: 'YOUR_THOUGHTS', description: 'YOUR_THOUGHTS_DESCRIPTION', byline: 'YOUR_THOUGHTS_BYLINE', example: 'YOUR_THOUGHTS_EXAMPLE' },
      { type: 'thought', route: 'app.distortedtextthoughts', name: 'THE_THINKING_TRAP', description: 'THE_THINKING_TRAP_DESCRIPTION', byline: 'THE_THINKING_TRAP_BYLINE', bylineAria: 'THE_THINKING_TRAP_BYLINE_ARIA', example: 'THE_THINKING_TRAP_EXAMPLE' },
      { type: 'analysis', route: 'app.textthoughts-rethink', name: 'REFRAME_THE_THOUGHT', description: 'REFRAME_THE_THOUGHT_DESCRIPTION', byline: 'REFRAME_THE_THOUGHT_BYLINE', example: 'REFRAME_THE_THOUGHT_EXAMPLE',
        hints: { keys: ['REFRAME_THOUGHT_HINT_ONE', 'REFRAME_THOUGHT_HINT_TWO', 'REFRAME_THOUGHT_HINT_THREE'] } },
    ],
  },
  positivity: {
    description: 'THOUGHTS_POSITIVITY_DESCRIPTION',
    completionTitle: 'THOUGHTS_ACTIVITY_POSITIVITY_SUMMARY',
    completionRoute: 'app.thought-completed',
    recordingOrder: ['journal'],
    options: textOrVoice,
    steps: [{ type: 'journal', route: 'app.generictextthoughts', name: 'THOUGHTS_ACTIVITY_POSITIVITY', description: 'THOUGHTS_POSITIVITY_DESCRIPTION', byline: 'THOUGHTS_POSITIVITY_DESCRIPTION', example: 'POSITIVITY_TEXT_PLACEHOLDER' }],
  },
  gratitude: {
    description: 'THOUGHTS_GRATITUDE_DESCRIPTION',
    completionTitle: 'THOUGHTS_ACTIVITY_GRATITUDE_SUMMARY',
    completionRoute: 'app.thought-completed',
    recordingOrder: ['journal'],
    options: textOrVoice,
    steps: [{ type: 'journal', route: 'app.generictextthoughts', name: 'JOURNAL_GRATITUDE_HEADER', description: 'THOUGHTS_GRATITUDE_DESCRIPTION', byline: 'THOUGHTS_GRATITUDE_DESCRIPTION', example: 'GRATITUDE_TEXT_PLACEHOLDER' }],
  },
  journal: {
    description: 'THOUGHTS_JOURNAL_HEADER',
    completionTitle: 'THOUGHTS_ACTIVITY_JOURNAL_SUMMARY',
    completionRoute: 'app.thought-completed',
    recordingOrder: ['journal'],
    options: textOrVoice,
    steps: [{ type: 'journal', route: 'app.generictextthoughts', name: 'THOUGHTS_ACTIVITY_JOURNAL', description: 'THOUGHTS_JOURNAL_HEADER', byline: 'THOUGHTS_JOURNAL_HEADER', example: 'GRATITUDE_TEXT_PLACEHOLDER' }],
  },
  blame: {
    description: 'THOUGHTS_ACTIVITY_BLAME_DESC',
    completionTitle: 'THOUGHTS_ACTIVITY_BLAME_SUMMARY',
    completionRoute: 'app.contributingfactorscomplete',
    recordingOrder: ['event'],
    steps: [
      { type: 'event', route: 'app.generictextthoughts', name: 'EVENT_AND_OUTCOME', description: 'EVENT_AND_OUTCOME_DESCRIPTION', byline: 'EVENT_AND_OUTCOME_BYLINE', example: 'EVENT_AND_OUTCOME_PLACEHOLDER' },
      { type: 'event', route: 'app.contributingfactorstextthoughts', name: 'CONTRIBUTING_FACTORS', description: 'CONTRIBUTING_FACTORS_DESCRIPTION', byline: 'CONTRIBUTING_FACTORS_BYLINE', example: 'CONTRIBUTING_FACTORS_PLACEHOLDER',
        hints: { keys: ['BLAME_TEXT_THOUGHT_HINT_ONE', 'BLAME_TEXT_THOUGHT_HINT_TWO', 'BLAME_TEXT_THOUGHT_HINT_THREE'] } },
    ],
  },
  evidence: {
    description: 'THE_THOUGHT_EVIDENCE_DESCRIPTION',
    completionTitle: 'THOUGHTS_ACTIVITY_EVIDENCE_SUMMARY',
    completionRoute: 'app.evidence-completed',
    recordingOrder: ['thought'],
    steps: [
      { type: 'thought', route: 'app.generictextthoughts', name: 'THE_THOUGHT', description: 'THE_THOUGHT_DESCRIPTION', byline: 'THE_THOUGHT_EVIDENCE_DESCRIPTION', example: 'THE_THOUGHT_EVIDENCE_EXAMPLE' },
      { type: 'thought', route: 'app.evidencequestions', name: 'THE_EVIDENCE', description: 'THE_EVIDENCE_EVIDENCE_DESCRIPTION' },
    ],
  },
  beliefs: {
    description: 'THOUGHTS_ACTIVITY_BELIEFS_DESC',
    completionTitle: 'THOUGHTS_ACTIVITY_BELIEFS_SUMMARY',
    completionRoute: 'app.beliefs-completed',
    recordingOrder: ['thought', 'evidence'],
    steps: [
      { type: 'thought', route: 'app.generictextthoughts', name: 'YOUR_THOUGHTS', description: 'THE_THOUGHT_BELIEF_DESCRIPTION', byline: 'THE_THOUGHT_BELIEF_BYLINE', example: 'THE_THOUGHT_BELIEF_EXAMPLE' },
      { type: 'thought', route: 'app.corebeliefstextthoughts', name: 'DRILL_DOWN', description: 'CORE_BELIEF_DESCRIPTION', byline: 'CORE_BELIEF_BYLINE',
        hints: { keys: ['CORE_BELIEFS_TEXT_THOUGHT_HINT_ONE', 'CORE_BELIEFS_TEXT_THOUGHT_HINT_TWO', 'CORE_BELIEFS_TEXT_THOUGHT_HINT_THREE'] } },
      { type: 'evidence', route: 'app.corebeliefevidence', name: 'EVIDENCE_FOR_BELIEF', description: 'EVIDENCE_FOR_BELIEF_DESCRIPTION', byline: 'EVIDENCE_FOR_BELIEF_BYLINE', ...evidenceExamples },
    ],
  },
}

/** Everything about a kind, in one record. */
export type WholeThoughtActivity = ThoughtActivity & ThoughtFlow

export const thoughtFlow = (key: ThoughtActivityKey): WholeThoughtActivity => ({
  ...thoughtActivities[key],
  ...thoughtFlows[key],
})
