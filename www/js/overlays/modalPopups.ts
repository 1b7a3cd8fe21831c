import type { AlertData } from '../controllers/shared/alertModalCtrl.ts'
import type { ConfirmData } from '../controllers/shared/confirmModalCtrl.ts'
import { service, Service } from '../foundation/reactive.ts'
import { t } from '../texts.ts'
import type { Modal } from './modal.ts'
import { ModalStack, type ModalOptions } from './modalStack.ts'

const load = () => import('../controllers/shared/modals.ts')

/** Modals that look like popups. Dismissed, their promise rejects without a value. */
export class ModalPopups extends Service {
  private readonly modals = service(ModalStack)

  show<Data, Result>(
    options: ModalOptions & { load: () => Promise<Modal<Data, Result>>; data: Data },
  ): Promise<Result> {
    return this.modals.ask({ frame: 'box', ...options }, options.load, options.data)
  }

  /** Fulfilled only by its accept button. */
  confirm(data: Partial<ConfirmData>): Promise<void> {
    return this.show({
      modalId: 'confirmModal',
      load: async () => (await load()).confirmModal,
      data: {
        title: t('ARE_YOU_SURE'),
        confirmText: t('CONFIRM_LOWER'),
        cancelText: t('CANCEL_LOWER'),
        ...data,
      },
    })
  }

  /** The same question. Answers whether the member has accepted, and rejects where it could not be asked. */
  ask(data: Partial<ConfirmData>): Promise<boolean> {
    return this.confirm(data).then(
      () => true,
      (error: unknown) => {
        if (error !== undefined) throw error
        return false
      },
    )
  }

  /** Fulfilled only by its button. */
  alert(data: Partial<AlertData>): Promise<void> {
    return this.show({
      modalId: 'alertModal',
      load: async () => (await load()).alertModal,
      data: { title: t('HOLD_ON'), confirmText: t('OK_GOT_IT_BTN'), ...data },
    })
  }
}
