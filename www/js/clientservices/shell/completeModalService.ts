import { Service } from '../../foundation/reactive.ts'
import { createModal } from '../../overlays/createModal.ts'
import type { TextKey } from '../../texts.ts'

const modal = createModal({
  modalId: 'completeModal',
  frame: 'box',
  backdropClickToClose: false,
  load: async () => (await import('../../controllers/shared/completeModal.ts')).completeModal,
})

/** From the moment that it is in place. */
const GLANCE = 1200

/** Celebrates what a member has finished. */
export class CompleteModalService extends Service {
  private wasOpened = false

  /** Fulfilled when the member taps the button. Taken away in any other way, it rejects without a value. */
  open(title?: TextKey, modalText?: string, confirmText?: TextKey, subtitle?: TextKey): Promise<void> {
    this.wasOpened = true
    return modal.open({ title: title || 'GREAT_WORK_TITLE', subtitle, modalText, confirmText })
  }

  /** Without a button: it closes by itself. Fulfilled then, also when another one was open. */
  async openBriefly(title: TextKey, modalText?: string): Promise<void> {
    try {
      await modal.show({ title, modalText })
      await new Promise((resolve) => setTimeout(resolve, GLANCE))
      await modal.dismiss()
    } catch {
      // The other one stays.
    }
  }

  async dismiss(): Promise<void> {
    if (!this.wasOpened) throw undefined
    await modal.dismiss()
  }
}
