import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { inOrder, passage } from '../../clientservices/thoughts/highlights.ts'
import type { RecordingTag, ThoughtRecord } from '../../clientservices/thoughts/thought.ts'
import { thoughtFlow, type RecordingType } from '../../clientservices/thoughts/thoughtFlows.ts'
import { ThoughtsService } from '../../clientservices/thoughts/thoughtsService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

const NO_THOUGHT: ThoughtRecord = { id: '', title: '', createdAt: 0, createdAtString: '', recordings: {} }

/** Shows a thought as a whole: at its end, or later from the list. */
export class ThoughtCompleteCtrl extends ScreenCtrl {
  private readonly audio = service(AudioService)
  private readonly navigation = service(NavigationService)
  private readonly shell = service(ShellService)
  private readonly thoughts = service(ThoughtsService)
  readonly thoughtId = String(this.state.params.thoughtId)
  /** The end of writing it, not a look back. */
  readonly completed = String(this.state.params.completed) === 'true'
  /** Also when a user context has come since that does not list it. */
  private readonly opened = this.audio.getThought(this.thoughtId)
  readonly thoughtType = this.thoughts.getThoughtType(this.thought)
  private readonly activity = thoughtFlow(this.thoughtType)

  override entered() {
    if (!this.opened) void this.navigation.navigate('app.thoughts-list', {}, { replace: true })
  }

  override beforeLeave() {
    this.thoughts[this.completed ? 'lastFinished' : 'lastRead'] = this.thoughtId
  }

  get thought() {
    return this.audio.getThought(this.thoughtId) ?? this.opened ?? NO_THOUGHT
  }

  getThoughtName() {
    return this.thought.title
  }

  getCompletionTitle() {
    return t(this.activity.completionTitle)
  }

  getRecordingOrder() {
    return this.activity.recordingOrder
  }

  getRecordingTitle(type: RecordingType) {
    return t(this.activity.steps.find((step) => step.type === type)!.name)
  }

  getRecordingText(type: RecordingType) {
    return this.thought.recordings[type]?.notes
  }

  /** In the order of their places; those with the same place as they were added. */
  getRecordingTags(type: RecordingType) {
    return inOrder(this.thought.recordings[type]?.tags ?? [])
  }

  getRecordingTagByIndex(type: RecordingType, index: number): RecordingTag | undefined {
    return this.getRecordingTags(type)[index]
  }

  getUniqueTagDistortions(type: RecordingType) {
    const traps = this.thoughts.getUniqueDistortions(this.getRecordingTags(type))
    return traps.map((trap) => this.thoughts.getRecordingTagDisplay([trap], 'negative'))
  }

  getRecordingTagName({ tagTypeString }: RecordingTag) {
    return `${t(tagTypeString === 'positive' ? 'EVIDENCE_FOR' : 'EVIDENCE_AGAINST')}...`
  }

  getRecordingTagString({ tagString }: RecordingTag) {
    return tagString
  }

  getRecordingTagStringDisplay({ tagString = '', tagTypeString }: RecordingTag) {
    return this.thoughts.getRecordingTagDisplay(tagString.split(','), tagTypeString)
  }

  getRecordingSection(type: RecordingType, tagTime?: number, tagSpan?: number) {
    return passage(this.getRecordingText(type), { tagTime, tagSpan })
  }

  finish() {
    this.shell.toolsBackButtonAction()
  }
}
