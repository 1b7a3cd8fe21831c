import MoodDetail from '../../../views/hopeBoard/moodDetail.modal.vue'
import FeedUpload from '../../../views/hopeBoard/upload.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { FeedUploadCtrl } from './feedUploadCtrl.ts'
import { MoodDetailCtrl } from './moodDetailCtrl.ts'

export const feedUpload = modal(FeedUpload, FeedUploadCtrl)
export const moodDetail = modal(MoodDetail, MoodDetailCtrl)
