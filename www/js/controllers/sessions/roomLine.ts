import type { RoomNotice } from '../../clientservices/sessions/videoRoom.ts'
import { Controller } from '../../foundation/controller.ts'

/** Most gaps of a line are over before anybody need know. */
const UNTIL_TOLD = 1_000

/** Whether the line to a video room is lost: by what the room tells, as often as it likes. */
export class RoomLine extends Controller {
  isLost = false
  private stopTelling = () => {}

  hear({ type }: RoomNotice) {
    if (!['reconnecting', 'reconnected', 'disconnected'].includes(type)) return
    this.stopTelling()
    if (type === 'reconnecting') this.stopTelling = this.later(UNTIL_TOLD, () => (this.isLost = true))
    else this.isLost = false
  }
}
