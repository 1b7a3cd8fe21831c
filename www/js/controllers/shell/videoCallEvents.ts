import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { BackgroundFilm } from '../../clientservices/media/backgroundFilm.ts'
import { SessionLoggerService } from '../../clientservices/sessions/sessionLoggerService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The video call tells of itself: "didConnectToRoom", "didDisconnectFromRoom" and more. */
    'event:twilio': { msgType: string; errorCode?: number }
  }
}

/** The call has lost its line to the video service. */
const SIGNALLING_ERRORS = [53000, 53002]

/** Notes for the server how a one-to-one call goes, and keeps the film behind the pages still meanwhile. */
export function followVideoCalls() {
  on('event:twilio', ({ msgType, errorCode }) => {
    const appointments = service(AppointmentsService)
    const roomLog = service(SessionLoggerService)
    if (appointments.activeTelehealthRoomId) {
      const event = {
        roomId: appointments.activeTelehealthRoomId,
        action: msgType,
        message: String(errorCode ?? msgType),
        code: errorCode ?? null,
        level: errorCode ? 'SEVERE' : 'INFO',
        createdAt: Date.now(),
      } as const
      roomLog.storeRoomEvent(event, false, service(Environment).isOnline())
    }
    if (msgType === 'didConnectToRoom') service(BackgroundFilm).inVideoSession = true
    if (msgType !== 'didDisconnectFromRoom') return
    service(BackgroundFilm).inVideoSession = false
    if (errorCode && SIGNALLING_ERRORS.includes(errorCode))
      void service(OverlayService).showAlert(t('TWILIO_SIGNALLING_ERROR'))
    roomLog.logRoomEvents()
    appointments.activeTelehealthRoomId = undefined
  })
}
