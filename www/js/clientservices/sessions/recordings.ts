/** A day of a journey with recordings of group sessions. */
export interface GroupSessionModule {
  /** That of the journey's day. */
  id: number
  name: string
  pathId: number
  /** Missing where the journey is unknown. */
  pathName?: string
  /** Fetched when they are opened. */
  recordings?: SessionRecording[]
}

export interface SessionRecording {
  id: number
  coachFirstName: string
  coachLastName?: string
  coachPhotoUrl?: string
  /** The film. */
  archiveUrl: string
  /** Seconds into the film at which the session begins. */
  startTime?: number
  /** What happened in it, in its order. */
  interactions?: SessionInteraction[]
}

export interface SessionInteraction {
  id: number
  type: 'EMOJI' | 'MESSAGE_PINNED' | 'MESSAGE_UNPINNED'
  /** Milliseconds into the film. */
  position: number
  /** The name of the reaction, or the pinned text. */
  content?: string
}

export const REACTIONS = ['HAPPY', 'SAD', 'HEART', 'UP', 'DOWN'] as const
export type Reaction = (typeof REACTIONS)[number]

/** One reaction of somebody in a session. */
export interface SessionEmoji {
  id: number
  emojiType: Reaction
}
