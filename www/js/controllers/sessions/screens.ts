import Modules from '../../../views/sessions/groupSession.modules.vue'
import Recording from '../../../views/sessions/groupSession.recording.vue'
import Recordings from '../../../views/sessions/groupSession.recordings.vue'
import GroupSession from '../../../views/sessions/groupSession.vue'
import Videochat from '../../../views/sessions/videochat.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { GroupSessionCtrl } from './groupSessionCtrl.ts'
import { GroupSessionModulesCtrl } from './groupSessionModulesCtrl.ts'
import { GroupSessionRecordingCtrl } from './groupSessionRecordingCtrl.ts'
import { GroupSessionRecordingsCtrl } from './groupSessionRecordingsCtrl.ts'
import { VideoChatCtrl } from './videoChatCtrl.ts'

const recordings = screen(Recordings, GroupSessionRecordingsCtrl)
const recording = screen(Recording, GroupSessionRecordingCtrl)

export const screens = {
  'app.group-session': screen(GroupSession, GroupSessionCtrl),
  'app.group-session-modules': screen(Modules, GroupSessionModulesCtrl),
  'app.group-session-recordings': recordings,
  'app.group-session-recordings-home': recordings,
  'app.group-session-recordings-path': recordings,
  'app.group-session-recording': recording,
  'app.group-session-recording-home': recording,
  'app.group-session-recording-path': recording,
  videochat: screen(Videochat, VideoChatCtrl),
} satisfies Screens
