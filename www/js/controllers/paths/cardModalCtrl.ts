import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import type { CardHost, InfoCardStepper } from './infoCardStepper.ts'

/** A modal of cards: the back button leads back by one of them, and does not close them all. */
export abstract class CardModalCtrl<Data, Result = void> extends ModalCtrl<Data, Result> implements CardHost {
  abstract readonly cards: InfoCardStepper

  constructor(modalInstance: ModalInstance<Data, Result>) {
    super(modalInstance)
    this.onBackButton(BACK_PRIORITY.modal + 10, () => void this.cards.goBackClicked())
  }

  abstract onFirstStepBack(): void
  abstract onLastStepNext(text: string): unknown
}
