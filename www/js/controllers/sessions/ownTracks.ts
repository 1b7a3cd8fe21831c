import type { RoomLog } from '../../clientservices/sessions/roomLog.ts'
import type { LocalTrack, RoomError } from '../../clientservices/sessions/videoRoom.ts'
import { VideoRoomsService } from '../../clientservices/sessions/videoRoomsService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'

/** The member's camera and microphone in a session. Both are off when its screen has gone, whatever the way. */
export class OwnTracks extends Controller {
  private readonly rooms = service(VideoRoomsService)
  private readonly log: RoomLog
  localTracks: LocalTrack[] = []
  videoTrack?: LocalTrack
  audioTrack?: LocalTrack
  /** What the microphone does, not what was pressed. */
  isAudible = false

  constructor(log: RoomLog) {
    super()
    this.log = log
    this.onEnd(() => this.stop())
  }

  /** Answers the device that cannot be had. */
  async create(): Promise<'camera' | 'microphone' | undefined> {
    if (!(await this.open('video'))) return 'camera'
    if (!(await this.open('audio'))) return 'microphone'
    return undefined
  }

  toggleAudio(enable: boolean) {
    this.log.step('TWILIO_TOGGLE_AUDIO')
    this.audioTrack?.enable(enable)
    this.look()
  }

  stop() {
    if (!this.localTracks.length) return
    this.log.step('TWILIO_REMOVING_TRACKS')
    for (const track of this.localTracks) track.stop()
    this.localTracks = []
    this.videoTrack = undefined
    this.audioTrack = undefined
    this.isAudible = false
  }

  private look() {
    this.isAudible = !!this.audioTrack?.isEnabled && !this.audioTrack.isMuted
  }

  private async open(kind: 'video' | 'audio') {
    const name = kind === 'video' ? 'VIDEO' : 'AUDIO'
    this.log.step(`TWILIO_CREATING_LOCAL_${name}_TRACK`)
    try {
      const track = await this.rooms.openTrack(kind)
      this.log.step(`TWILIO_USER_RECIEVED_${name}_TRACK`)
      this.localTracks.push(track)
      this[`${kind}Track`] = track
      // The member has gone meanwhile.
      if (this.hasEnded) return this.stop()
      if (kind === 'audio') {
        track.onMuteChange(() => this.look())
        this.look()
      }
      this.log.step(`TWILIO_USER_PUBLISHED_${name}_TRACK`)
      return true
    } catch (error) {
      const { code, message } = error as RoomError
      this.log.failure(`TWILIO_LOCAL_${name}_TRACK_ERROR`, {
        code,
        message: `${FAILED[kind]} Error: ${message}`,
      })
      // Nobody is half in a session.
      this.stop()
    }
  }
}

const FAILED = {
  video: 'Twilio: Unable to access local vide. ',
  audio: 'Twilio: Unable to access local audio for the user.',
}
