/** What the people of a local video room tell each other. The local server passes it on, and says who is there. */
export interface RoomFrame {
  /** Who is there, without the one who is told. */
  people?: { id: string; identity: string; isAway: boolean }[]
  /** The rest comes from this person, and goes to that one. */
  from?: string
  to?: string
  /** Both sides know a connection by it: a new one replaces the old. */
  call?: string
  description?: { type: 'offer' | 'answer'; sdp: string }
  /** What of theirs is on. */
  isOn?: Record<'audio' | 'video', boolean>
  /** Somebody has closed the room to all. */
  isClosed?: boolean
  /** The member has joined on another device. */
  isReplaced?: boolean
}

/** How long a room waits for somebody whose line is cut. */
export const PATIENCE = 30_000
