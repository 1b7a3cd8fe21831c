import VideoModal from '../../../views/relax/video.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { VideoModalCtrl } from './videoModalCtrl.ts'

export const video = modal(VideoModal, VideoModalCtrl)
