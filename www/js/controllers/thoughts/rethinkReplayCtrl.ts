import RethinkEmotions from '../../../views/thoughts/rethink.emotions.vue'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { BackOverrideService } from '../../clientservices/shell/backOverrideService.ts'
import { chooseTrap, type TrapKey } from '../../clientservices/thoughts/thinkingTraps.ts'
import type { VoiceMark } from '../../clientservices/thoughts/thought.ts'
import { closestMark, markTime } from '../../clientservices/thoughts/voiceMarks.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'
import { ReplayPlayerCtrl } from './replayPlayerCtrl.ts'

const EMOTIONS_MODAL = 'RethinkEmotionsModal'
const CLOSES_WITHIN = 300

/** The member hears the spoken thought again, and marks where a thinking trap shows. */
export class RethinkReplayCtrl extends ReplayPlayerCtrl {
  private readonly preferences = service(PreferencesService)

  readonly markTimes = this.derived(() => this.replay.marks.map(({ tagTime }) => tagTime))
  /** Of the waves, in pixels. They say it as soon as they are drawn. */
  width = 360
  /** The traps that are chosen in the open modal. */
  negativeThoughts: TrapKey[] = []
  private updatingMark: VoiceMark | undefined = undefined
  private isModalOpen = false

  constructor(state: ScreenState) {
    super(state)
    this.whileShown(() =>
      service(BackOverrideService).addBackButtonOverride({
        message: t('THOUGHTS_GO_BACK_PROMPT'),
        confirmed: () => {
          if (this.thoughtId) this.audio.giveUpThought(this.thoughtId)
        },
      }),
    )
  }

  /** Finished markup. */
  getTitleHTML() {
    return t('THOUGHTS_REPLAY_INSTRUCTIONS')
  }

  getMarkCount(positive = false) {
    return this.replay.marks.filter((mark) => mark.positive === positive).length
  }

  /** As they are heard. */
  get marksInOrder() {
    return [...this.replay.marks].sort((one, other) => one.tagTime - other.tagTime)
  }

  getTimeOf({ tagTime }: VoiceMark) {
    return this.general.getTimeDisplay(tagTime, true)
  }

  getTrapsOf({ tags }: VoiceMark) {
    return this.thoughts.getRecordingTagDisplay(tags, 'negative')
  }

  /** A tap on the waves goes there. On a mark, it opens that too. */
  setPosition(time: number) {
    if (this.loading) return
    this.seekTo(time)
    const mark = this.markHere()
    if (mark) this.openModalWithMark(mark)
  }

  markAudio() {
    if (this.loading) return
    const mark = this.markHere()
    if (mark) this.openModalWithMark(mark)
    else this.openEmotionModal()
  }

  openEmotionModal() {
    this.openModal(undefined, ['notsure'])
  }

  openModalWithMark(mark: VoiceMark) {
    this.openModal(mark, mark.tags as TrapKey[])
  }

  isSelected(key: TrapKey) {
    return this.negativeThoughts.includes(key)
  }

  setNegativeThought(key: TrapKey) {
    this.negativeThoughts = chooseTrap(this.negativeThoughts, key)
  }

  assignThoughts() {
    const tags = [...this.negativeThoughts]
    if (this.updatingMark) this.updatingMark.tags = tags
    else {
      this.replay.marks.push({ tagTime: markTime(this.currentTime, this.pixel), tags, positive: false })
      this.track('tagRecording', tags.join())
    }
    this.keepState()
    this.closeEmotionModal()
  }

  closeEmotionModal() {
    this.updatingMark = undefined
    // The second of two quick taps must not reach the buttons below.
    this.later(CLOSES_WITHIN, () => (this.isModalOpen = false))
    this.overlays.closeModal(EMOTIONS_MODAL)
  }

  async resetReplay() {
    this.track('resetReplayPopup')
    if (!(await this.overlays.showConfirm(t('THOUGHTS_RESET_PROMPT'), 'RESET')))
      return this.track('resetReplayCancel')
    this.thoughts.clearRethinkState()
    this.replay = this.thoughts.getRethinkState()
    this.track('resetReplayConfirm')
  }

  showHelp() {
    if (this.playing) this.pause()
    this.keepState()
    void this.navigation.navigate('app.rethink-replay-help')
  }

  nextStep() {
    const thought = this.thoughtId && this.audio.getThought(this.thoughtId)
    if (!thought) return
    this.keepState()
    // A second tap must not add them twice.
    thought.recordings.thought!.tags = []
    this.audio.addDeprecatedTags(thought, this.replay.marks)
    const thoughtId = thought.id
    if (this.preferences.getUserPreference('completed_rethink_intro_analyze'))
      void this.navigation.navigate('app.rethink-analyze', { thoughtId })
    else void this.navigation.navigate('app.rethink-analyze-help', { thoughtId, intro: true })
  }

  /** The seconds that one pixel of the waves stands for. */
  private get pixel() {
    return this.duration / this.width
  }

  private markHere() {
    return closestMark(this.replay.marks, this.currentTime, this.pixel)
  }

  private openModal(mark: VoiceMark | undefined, traps: readonly TrapKey[]) {
    if (this.isModalOpen) return
    this.isModalOpen = true
    if (this.playing) this.pause()
    this.updatingMark = mark
    this.negativeThoughts = [...traps]
    const options = { modalId: EMOTIONS_MODAL, template: RethinkEmotions, vm: this }
    const close = () => this.closeEmotionModal()
    this.overlays.modal.open({ ...options, onBack: close }).catch(close)
  }
}
