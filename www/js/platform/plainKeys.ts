/**
 * Every key of the plain store, with whom it belongs to: what is the member's goes when they sign out, and
 * before somebody else signs in. Nothing that members write or choose for their health belongs there.
 */
const PLAIN_KEYS = {
  env: 'phone',
  lastLocale: 'phone',
  roomEvents: 'phone',
  roomEventsOf: 'phone',

  active_journey_index: 'member',
  cachedHomeImageUrl: 'member',
  dismissed_content_cards: 'member',
  display_progress_activity_data: 'member',
  externalCallFunction: 'member',
  externalCallFunctionParams: 'member',
  externalLoadAction: 'member',
  externalLoadURL: 'member',
  isActiveTelehealthSession: 'member',
  lastActiveGoalId: 'member',
  lastAppRatingDay: 'member',
  lastHomeView: 'member',
  lastHomeVisit: 'member',
  last_active_time: 'member',
  last_me_state: 'member',
  loginTimeout: 'member',
  notification_timing: 'member',
  phone_code_sent: 'member',
  phone_number_updated: 'member',
  recent_mood_time: 'member',
  /** Earlier versions kept the marks of a spoken thought there. */
  rethinkReplayState: 'member',
  sign_up_id: 'member',
  skipped_home: 'member',
  suggestedActivities: 'member',
  suggested_activities: 'member',
  suggestions_time: 'member',
  viewed_daily_checkin_popup_date: 'member',
  viewed_progress_tooltop: 'member',
  viewed_streak_popup_date: 'member',
} as const

export type PlainKey = keyof typeof PLAIN_KEYS

/** What is not listed, too: it is of an earlier version. */
export const isOfMember = (key: string) => PLAIN_KEYS[key as PlainKey] !== 'phone'

export const plainKeysOfMember = Object.keys(PLAIN_KEYS).filter(isOfMember)
