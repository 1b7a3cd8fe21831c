import { createModal } from '../../overlays/createModal.ts'

/** Plays the video at an address, and answers how that has ended. Rejects when it cannot be played. */
export const videoModal = createModal({
  modalId: 'VideoModal',
  ignoreStatusBar: true,
  load: async () => (await import('../../controllers/relax/modals.ts')).video,
})
