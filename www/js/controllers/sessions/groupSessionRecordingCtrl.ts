import type { StateParams } from '../../app.routes.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import type { SessionEmoji } from '../../clientservices/sessions/recordings.ts'
import { SessionInteractionService } from '../../clientservices/sessions/sessionInteractionService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { keepAwake } from '../../platform/keepAwake.ts'

type Params = StateParams['app.group-session-recording']

/** Plays a recorded session, with the reactions and the pinned messages that it had. */
export class GroupSessionRecordingCtrl extends ScreenCtrl<Params> {
  private readonly interactions = service(SessionInteractionService)
  private readonly navigation = service(NavigationService)
  readonly moduleName = this.state.params.moduleName ?? ''
  readonly recording = this.state.params.recording
  readonly isIos = service(Environment).isIos()
  emojiInteraction?: SessionEmoji
  pinnedMessage = ''

  constructor(state: ScreenState<Params>) {
    super(state)
    this.on('event:emojiInteraction', ({ id, content }) => {
      this.emojiInteraction = { id, emojiType: content as SessionEmoji['emojiType'] }
    })
    this.on('event:pinnedMessageActionInteraction', ({ type, content = '' }) => {
      this.pinnedMessage = type === 'MESSAGE_PINNED' ? content : ''
    })
    this.onEnd(() => this.interactions.clean())
    this.whileShown(() => keepAwake.hold())
  }

  /** An address does not name the recording. */
  override entered() {
    if (!this.recording) void this.navigation.navigate('app.group-session-modules', {}, { replace: true })
  }

  initSession(video: HTMLVideoElement) {
    this.interactions.initSession(video, this.recording?.interactions)
  }

  setVideoStartTime(video: HTMLVideoElement) {
    const { startTime } = this.recording!
    if (startTime) video.currentTime = video.duration < startTime ? 0 : startTime
  }

  /** Also at the end of the film, which may come when the member has just left. */
  goBack() {
    if (this.isShown) this.navigation.goBack()
  }
}
