/** What the account forgets of a member at sign-out, besides its own records. The secure store is wiped. */
export const plainKeysOfMember = [
  'cachedHomeImageUrl',
  'suggestedActivities',
  'suggested_activities',
  'viewed_daily_checkin_popup_date',
  'viewed_streak_popup_date',
  'lastHomeView',
  'lastHomeVisit',
  'notification_timing',
  'display_progress_activity_data',
  'lastAppRatingDay',
  'skipped_home',
  'isActiveTelehealthSession',
]
