import { Service } from '../../foundation/reactive.ts'

/** The card with play and pause that the phone shows on its lock screen while something plays. */
export class AudioCardService extends Service {
  /** The first player keeps the card until it is removed. A headset that is pulled out pauses. */
  setupNotificationCard(title: string, playToggle: () => void, isPlaying: () => boolean): void
  setupNotificationCard() {}

  updateCardControl(isPlaying: boolean): void
  updateCardControl() {}

  destroyNotificationCard() {}
}
