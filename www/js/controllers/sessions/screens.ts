import Videochat from '../../../views/sessions/videochat.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { VideoChatCtrl } from './videoChatCtrl.ts'

export const screens = {
  videochat: screen(Videochat, VideoChatCtrl),
} satisfies Screens
