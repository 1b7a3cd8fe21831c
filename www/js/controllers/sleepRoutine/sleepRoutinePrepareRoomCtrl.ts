import { WalkThroughCtrl } from './walkThroughCtrl.ts'

const DELAY = 3500
const FADE = 400

/** Is the room ready? If not, three sentences tell slowly what to do. */
export class SleepRoutinePrepareRoomCtrl extends WalkThroughCtrl {
  protected readonly SECTION_KEY = 'PREPARE_MY_ROOM'
  readonly sentences = [
    'SLEEP_ROUTINE_PREP_ROOM_STEP_1_PART_1',
    'SLEEP_ROUTINE_PREP_ROOM_STEP_1_PART_2',
    'SLEEP_ROUTINE_PREP_ROOM_STEP_1_PART_3',
  ] as const
  /** The sentence that is told now, counted from 0. Those before it are dimmed; in the end, all are. */
  current = 0
  private stopTelling = () => {}

  override startStep() {
    super.startStep()
    this.current = 0
    const count = this.sentences.length
    const timers = this.sentences.map((_, index) =>
      this.later(DELAY * (index + 1) + (index + 1 === count ? FADE : 0), () => (this.current = index + 1)),
    )
    this.stopTelling = () => timers.forEach((stop) => stop())
  }

  override finishStep() {
    this.stopTelling()
    super.finishStep()
  }
}
