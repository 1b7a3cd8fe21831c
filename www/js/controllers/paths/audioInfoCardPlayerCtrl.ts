import type { InfoCard } from '../../clientservices/paths/path.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { keyOrText, t, type TextKey } from '../../texts.ts'
import type { InfoCardStepper } from './infoCardStepper.ts'
import { LessonPlayer } from './lessonPlayer.ts'

/** Plays the sound of an activity on one of its cards, and leads on when it was heard to its end. */
export class AudioInfoCardPlayerCtrl extends Controller {
  private readonly cards: InfoCardStepper
  readonly player: LessonPlayer

  constructor(cards: InfoCardStepper, { id }: InfoCard) {
    super()
    this.cards = cards
    const { url = '', name } = cards.activity!
    this.player = this.part(LessonPlayer, { url, title: keyOrText(name), onOver: () => this.goOn() })
    cards.askBeforeBack(id, () => this.mayEnd('PATH_LESSON_STOP_PROMPT', 'PATH_LESSON_STOP'))
    // From another card it could not be paused, and its end would lead on from there.
    this.watch(
      () => cards.card?.id === id,
      (isShown) => isShown || this.player.pause(),
    )
  }

  get hasTranscript() {
    return !!this.cards.activity?.lessonKey
  }

  async viewTranscript() {
    if (!(await this.mayEnd('PATH_LESSON_READ_TEXT_PROMPT', 'PATH_LESSON_READ'))) return
    this.player.clear()
    await this.cards.viewTranscript()
  }

  private goOn() {
    if (this.player.progress < 1) return
    this.player.clear()
    void this.cards.goToNextStep()
  }

  /** Asks only while the sound is under way. */
  private async mayEnd(question: TextKey, answer: TextKey) {
    const { status } = this.player
    if (!status || status === 'stopped') return true
    return service(OverlayService).modalPopup.ask({
      title: t(question),
      confirmText: t(answer),
      cancelText: t('PATH_LESSON_KEEP_LISTENING'),
    })
  }
}
