/*
 * Orders the member's thought records for a list, words their day and time, and loads further ones
 * on request. The records stay with the audio service; the sorted list is derived from them, so
 * loading adds nothing here by hand. Building the controller clears the active thought id, and the
 * position to return to is taken from the thoughts service.
 */
import { Environment } from '../../clientservices/core/environmentService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import type { ThoughtRecord } from '../../clientservices/thoughts/thought.ts'
import { isThought } from '../../clientservices/thoughts/thoughtIds.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { atTime } from '../../helpers/filters.ts'
import { t } from '../../texts.ts'
import { introduceTool } from '../shared/introduceTool.ts'
import { toolHelp } from '../shared/toolHelp.ts'
import { ThoughtDetailsCtrl } from './thoughtDetailsCtrl.ts'

/** The nine kinds of thought records to begin, and everything that the member has written. */
export class ThoughtsListCtrl extends ThoughtDetailsCtrl {
  private readonly environment = service(Environment)
  private readonly shell = service(ShellService)

  /** Newest first. */
  readonly thoughts = this.derived(() =>
    [...this.audio.getThoughts()].sort((one, other) => other.createdAt - one.createdAt),
  )
  /**
   * Raised by loadMoreThoughts for as long as its request runs.
   */
  loadingMoreThoughts = false

  constructor(state: ScreenState) {
    super(state)
    this.audio.clearActiveThoughtId()
    // Before the member's preferences are there, nobody knows whether the tool is new to them.
    this.onNowOrLater('event:userContextInitialized', () => introduceTool('thoughts'))
  }

  /** Where the list was left, told once. */
  takeLastRead() {
    // Has to be read before the next line clears it in the shared service. The result is an index
    // into the sorted list: with records created at 100, 300 and 200, the one from 200 is at 1. No
    // match gives -1.
    const { lastRead } = this.thoughtsService
    this.thoughtsService.lastRead = undefined
    return this.thoughts.findIndex(isThought(lastRead ?? ''))
  }

  getThoughtsLevel() {
    return this.skills.getSkillLevel('thoughts')
  }

  goToSkills() {
    this.shell.goToProgress('skills')
  }

  /**
   * Audio journals are answered here; the thoughts service is asked about the others only.
   */
  getThoughtKind(thought: ThoughtRecord) {
    if (thought.thoughtType === 'AUDIO_JOURNAL') return 'audio-journal'
    return this.thoughtsService.getThoughtType(thought)
  }

  getThoughtDay({ createdAt }: ThoughtRecord) {
    return this.general.getDateDisplay(new Date(createdAt))
  }

  getThoughtTime({ createdAt }: ThoughtRecord) {
    return this.general.getMinuteDisplay(new Date(createdAt))
  }

  /**
   * Without a time text the whole date stays empty, rather than a sentence that breaks off.
   */
  getThoughtDate(thought: ThoughtRecord) {
    const time = this.getThoughtTime(thought)
    if (!time) return ''
    return `${this.getThoughtDay(thought)} ${t('AT_DESCRIBING_TIME', atTime(time))} ${time}`
  }

  /**
   * With 20 records loaded and a count of 35 this is true; at 35 of 35 it turns false.
   */
  hasMoreThoughts() {
    return this.thoughts.length < this.audio.getThoughtCount()
  }

  async loadMoreThoughts() {
    if (!this.environment.isOnline()) return this.overlays.showWarning(t('THOUGHTS_OFFLINE_LOAD_MORE_PROMPT'))
    this.loadingMoreThoughts = true
    // A rejected load is swallowed, as it would otherwise skip the next line and leave the flag
    // raised.
    await this.audio.loadMoreThoughts().catch(() => {})
    this.loadingMoreThoughts = false
  }

  showHelp() {
    this.overlays.actionSheet.show(toolHelp('thoughts'))
  }
}
