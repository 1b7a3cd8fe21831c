import cover from '../../../img/icon-180.png?no-inline'
import { Service } from '../../foundation/reactive.ts'
import { mediaCard } from '../../platform/mediaCard.ts'

/** The card with play and pause that the phone shows on its lock screen while something plays. */
export class AudioCardService extends Service {
  /** Whether the phone shows it; nothing while there is no card. */
  private card?: Promise<boolean>
  private playToggle?: () => void

  /**
   * The first player keeps the card until it is removed. It begins as playing. A headset that is pulled out
   * pauses the player itself.
   */
  setupNotificationCard(title: string, playToggle: () => void, isPlaying: () => boolean) {
    if (this.card) return
    this.playToggle = playToggle
    const card = mediaCard.show({
      title,
      artist: 'Hollbrin',
      cover,
      // Headsets have keys of their own for both: a second press must not turn it round.
      onPlay: () => isPlaying() || playToggle(),
      onPause: () => isPlaying() && playToggle(),
    })
    this.card = card
    void card.then((isShown) => {
      if (!this.card) mediaCard.hide()
      else if (this.card === card && !isShown) this.card = undefined
    })
  }

  /** A player that goes on keeps its card: anew, it would end the phone's player in the background. */
  isCardOf(playToggle: () => void) {
    return !!this.card && this.playToggle === playToggle
  }

  updateCardControl(isPlaying: boolean) {
    const { card } = this
    void card?.then(() => {
      if (this.card === card) mediaCard.setPlaying(isPlaying)
    })
  }

  destroyNotificationCard() {
    if (this.card) mediaCard.hide()
    this.card = undefined
  }
}
