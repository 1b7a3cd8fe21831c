import { service, Service } from '../../foundation/reactive.ts'
import { ActionSheet } from '../../overlays/actionSheet.ts'
import { Loading } from '../../overlays/loading.ts'
import { ModalPopups } from '../../overlays/modalPopups.ts'
import { ModalStack } from '../../overlays/modalStack.ts'
import { Popups } from '../../overlays/popups.ts'
import { t, type TextKey } from '../../texts.ts'

/** Everything that can lie over a screen. A modal with a controller of its own opens by `createModal`. */
export class OverlayService extends Service {
  readonly modal = service(ModalStack)
  readonly popup = service(Popups)
  readonly actionSheet = service(ActionSheet)
  readonly loading = service(Loading)
  readonly modalPopup = service(ModalPopups)

  /** The message is finished markup: escape what comes from members or the server. */
  showAlert(message: string, okKey: TextKey = 'OK_GOT_IT', options: { outlivesSession?: boolean } = {}) {
    return this.popup.alert({ template: message, okText: t(okKey), ...options })
  }

  /** Its title and button have the same words in every language. */
  showWarning(message: string) {
    return this.popup.alert({ title: 'Warning', template: message, okText: 'OK, GOT IT.' })
  }

  showConfirm(message: string, okKey: TextKey = 'CONFIRM', cancelKey: TextKey = 'CANCEL') {
    return this.popup.confirm({ template: message, okText: t(okKey), cancelText: t(cancelKey) })
  }

  /** Asks before what was not saved is given up. */
  confirmLeaving(stayKey: TextKey = 'KEEP_WRITING') {
    return this.showConfirm(t('THOUGHTS_GO_BACK_PROMPT'), 'LEAVE_PAGE', stayKey)
  }

  /** Asks before something is deleted, in red. The key names the act: `DELETE_ENTRY`. */
  confirmDeletion(message: string, okKey: TextKey = 'DELETE') {
    return this.popup.confirm({ template: message, okText: t(okKey), okType: 'button-danger' })
  }

  /** Only that one, if it is still open. */
  closeModal(modalId: string) {
    const modal = this.modal.byId(modalId)
    if (modal) void this.modal.close(modal)
  }

  closeAllModals() {
    return this.modal.closeAll()
  }

  /** Also while one is still opening. */
  modalIsOpen() {
    return this.modal.isAnyOpen()
  }

  getModalById(modalId: string) {
    return this.modal.byId(modalId)
  }

  getLastOpenModal() {
    return this.modal.top()
  }
}
