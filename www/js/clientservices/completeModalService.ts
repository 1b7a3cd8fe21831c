import { service, Service } from '../foundation/reactive.ts'
import { ModalStack, type ModalOptions, type OpenModal } from '../overlays/modalStack.ts'
import type { TextKey } from '../texts.ts'

const OPTIONS: ModalOptions = {
  modalId: 'completeModal',
  frame: 'box',
  animation: 'slide-in-up',
  backdropClickToClose: false,
}
const load = async () => (await import('../controllers/shared/completeModal.ts')).completeModal

/** Celebrates what a member has finished. */
export class CompleteModalService extends Service {
  private readonly modals = service(ModalStack)
  private lastOpened: OpenModal | undefined

  /** Settles when the member taps the button, so that the caller goes on only then. */
  async open(title?: TextKey, modalText?: string, confirmText?: TextKey, subtitle?: TextKey): Promise<void> {
    const data = { title: title || 'GREAT_WORK_TITLE', subtitle, modalText, confirmText } as const
    this.lastOpened = await this.modals.openOwn(OPTIONS, load, data)
    // Taken away by the back button or by `dismiss`: nobody is to go on, and nothing has failed.
    return this.lastOpened.result.catch(() => new Promise<never>(() => {}))
  }

  async dismiss(): Promise<void> {
    if (!this.lastOpened) throw undefined
    await this.modals.close(this.lastOpened)
  }
}
