import { createModal } from '../../overlays/createModal.ts'

const load = () => import('./modals.ts')

export const systemAlertModal = createModal({
  modalId: 'SystemAlertModal',
  ignoreStatusBar: true,
  load: async () => (await load()).systemAlert,
})

export const updateVersionModal = createModal({
  modalId: 'UpdateAppVersionModal',
  ignoreStatusBar: true,
  hardwareBackButtonClose: false,
  load: async () => (await load()).updateVersion,
})

export const acceptTermsModal = createModal({
  modalId: 'AcceptTermsModal',
  ignoreStatusBar: true,
  load: async () => (await load()).acceptTerms,
})
