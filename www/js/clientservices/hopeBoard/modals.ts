import { createModal } from '../../overlays/createModal.ts'

const load = () => import('../../controllers/hopeBoard/modals.ts')

/** Where the member puts words or a picture on their hope board, or changes the words of a post. */
export const feedUploadModal = createModal({
  modalId: 'FeedUploadModal',
  load: async () => (await load()).feedUpload,
})

/** One day of a post with moods. */
export const moodDetailModal = createModal({
  modalId: 'MoodDetailModal',
  load: async () => (await load()).moodDetail,
})
