import type { UserAssessment } from '../../clientservices/assessments/assessments.ts'

export type HomeView = 'mood' | 'checkin' | 'feed'

interface Situation {
  now: Date
  /** When the member last went on to the feed. */
  skippedAt?: Date | undefined
  isMoodRated: boolean
  /** The member is in the middle of it. */
  isRatingMood: boolean
  /** The feed's cards are known. */
  hasFeed: boolean
  hasCheckin: boolean
  /** The answers to the check-in, as far as it has any. */
  checkin?: UserAssessment | undefined
}

const HOUR = 60 * 60 * 1000

/** For an hour, on the same day. */
export function isRecent(time: Date | undefined, now: Date) {
  return !!time && time.toDateString() === now.toDateString() && +now - +time < HOUR
}

/** What Home begins with. Nothing: what it shows stays. */
export function viewFor(situation: Situation): HomeView | undefined {
  const { now, skippedAt, isMoodRated, isRatingMood, hasFeed, hasCheckin, checkin } = situation
  if (isRatingMood) return 'mood'
  if (isMoodRated || isRecent(skippedAt, now)) return 'feed'
  if (!hasFeed) return undefined
  if (!hasCheckin) return 'mood'
  if (checkin?.status !== 'COMPLETE') return 'checkin'
  return +now - (checkin.finishedAt ?? 0) < HOUR ? 'feed' : 'mood'
}
