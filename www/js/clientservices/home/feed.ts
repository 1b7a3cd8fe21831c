import type { Appointment } from '../careTeam/careTeam.ts'
import type { GroupPost } from '../community/groups.ts'

/** The kinds of cards that the server sends, and `path`, which the app makes itself. */
export type FeedItemType =
  | 'appointment'
  | 'suggested_appointment'
  | 'checkin'
  | 'recommendation'
  | 'therapy'
  | 'feature'
  | 'quote'
  | 'relax'
  | 'playlist'
  | 'community'
  | 'nps'
  | 'path'

export interface FeedContext {
  feedItems?: FeedItem[]
}

/** One card. Which members are there depends on its type. */
export interface FeedItem {
  type: FeedItemType
  /** The member has removed every card of this type. */
  dismissed?: boolean
  params?: FeedItemParams
  /** relax: the exercise's id in the activity catalogue. quote: the number of its text. */
  auxiliaryId?: number
  /** checkin, nps: what the member is asked to answer. */
  assessmentRequestId?: number
  /** community */
  post?: GroupPost
  vote?: { up: boolean }
  /** appointment: booked. suggested_appointment: a group session on offer. */
  appointment?: Appointment
  recommendations?: FeedRecommendation[]
}

/** What could suit the member, after their assessment. */
export interface FeedRecommendation {
  type: 'journey' | 'meditation' | 'thoughts' | 'goals' | 'health' | 'hope' | 'coaching' | 'therapy'
  /** Of the journey, or of the exercise in the activity catalogue. */
  id?: number
  recommendationId?: number
  title?: string
  category?: string
}

export interface FeedItemParams {
  title?: string
  category?: string
  imageUrl?: string
  authorsNote?: string
  authorId?: number
  /** The author is the service itself. */
  hollbrin?: boolean
  /** Begins with "/" inside the app, with "http" on the web. */
  url?: string
  type?: string
  shareUrl?: string
  event?: string
  eventData?: unknown
  function?: string
  functionParams?: string
  hideOverlay?: boolean

  /** It came through the messaging service, which knows it by its id. */
  brazeCard?: boolean
  id?: string
  /** Nothing but its picture. */
  isBrazeImageCard?: boolean
}

/** How often the member wants to see a kind of card, from least to most. */
export const FEED_PREFERENCES = ['NEVER', 'RARELY', 'SOMETIMES', 'OFTEN', 'ALWAYS'] as const
export type FeedPreference = (typeof FEED_PREFERENCES)[number]

export interface FeedSetting {
  name: FeedItemType
  value: FeedPreference
}

/** What the member has liked and disliked on one day. */
export interface FeedVotes {
  /** A day string. */
  day: string
  dailyUpVotes: FeedItemType[]
  dailyDownVotes: FeedItemType[]
}
