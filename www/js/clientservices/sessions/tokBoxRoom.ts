import OT from '@opentok/client'
import type { RoomClient, RoomPerson } from './videoRoom.ts'

let notesErrors = false

/** For watching and listening only. */
export const client: RoomClient = {
  join({ apiKey, sessionId, token }, host) {
    noteErrors()
    const session = OT.initSession(apiKey!, sessionId!)
    const streams = new Map<string, { stream: OT.Stream; element?: HTMLVideoElement }>()
    const show = () => host.show([...streams.values()].map(personOf))

    session.on('streamCreated', ({ stream }) => {
      const entry: { stream: OT.Stream; element?: HTMLVideoElement } = { stream }
      streams.set(stream.streamId, entry)
      const subscriber = session.subscribe(stream, undefined, { insertDefaultUI: false })
      subscriber.on('videoElementCreated', ({ element }) => {
        entry.element = element as HTMLVideoElement
        // On another route through the service, the picture comes anew.
        element.addEventListener('loadedmetadata', show)
        host.tell({ type: 'subscribed', personId: stream.streamId, wasThere: false })
        show()
      })
      subscriber.on('audioBlocked', () => host.holdSoundBack(() => OT.unblockAudio()))
    })
    session.on('streamPropertyChanged', show)
    session.on('streamDestroyed', ({ stream }) => {
      streams.delete(stream.streamId)
      show()
    })
    session.on('sessionReconnecting', () => host.tell({ type: 'reconnecting' }))
    session.on('sessionReconnected', () => host.tell({ type: 'reconnected' }))
    session.on('sessionDisconnected', ({ reason }) => {
      const error = { name: reason, message: reason }
      host.tell({ type: 'disconnected', ...(reason !== 'clientDisconnected' && { error }) })
    })

    return new Promise((resolve, reject) => {
      session.connect(token, (error) => {
        if (error) return reject(error)
        host.tell({ type: 'joined' })
        resolve(() => void session.disconnect())
      })
    })
  },
  openTrack: () => Promise.reject(new Error('Nobody is seen or heard in these rooms but the coach')),
}

/** The library plays the voice in an element of its own, which also has the picture. */
function personOf({ stream, element }: { stream: OT.Stream; element?: HTMLVideoElement }): RoomPerson {
  const { streamId, hasAudio, hasVideo } = stream
  if (!element) return { id: streamId, identity: 'practitioner', tracks: [] }
  return {
    id: streamId,
    identity: 'practitioner',
    tracks: [
      {
        id: `${streamId} ${(element.srcObject as MediaStream | null)?.id}`,
        kind: 'video',
        isEnabled: hasVideo,
        attach: (place) => void (place.srcObject = element.srcObject),
        detach: (place) => void (place.srcObject = null),
      },
      { id: `${streamId} voice`, kind: 'audio', isEnabled: hasAudio, attach() {}, detach() {} },
    ],
  }
}

/** In place of the dialogs of the library. */
function noteErrors() {
  if (!notesErrors) OT.on('exception', ({ message }) => console.info(message))
  notesErrors = true
}
