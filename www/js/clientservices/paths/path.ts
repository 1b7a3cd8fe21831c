export interface PathContext {
  paths: GuidedPath[]
  /** What the member has completed. */
  pathProgress?: PathProgress[]
}

/** A journey. The three `complete` fields are worked out from the progress. */
export interface GuidedPath {
  id: number
  name: string
  description?: string
  byline?: string
  backgroundImageUrl?: string
  hidden?: boolean
  pathDays: PathDay[]
  complete?: boolean
}

export interface PathDay {
  /** Unique over all journeys. */
  id: number
  pathId: number
  /** 0 for the first day. */
  ordinal: number
  name: string
  byline?: string
  /** Does not hold back the days after it. */
  canSkip?: boolean
  backgroundImageUrl?: string
  pathDayActivities: PathDayActivity[]
  complete?: boolean
}

export interface PathDayActivity {
  /** Unique over all journeys. */
  id: number
  pathId: number
  pathDayId: number
  type: PathActivityType
  /** For `ACTIVITY`: the one of the catalogue that performs it. */
  activityId?: number
  name: string
  label?: string
  /** The sound of a lesson. */
  url?: string
  /** The video, as JSON text. */
  originalUrl?: string
  /** The text key of what a lesson says. */
  lessonKey?: string
  infoCards?: InfoCard[]
  complete?: boolean
}

export type PathActivityType =
  | 'INFOCARD'
  | 'VIDEO'
  | 'LESSON'
  | 'AUDIO'
  | 'MOOD'
  | 'HEALTH'
  | 'SET_MOTIVATION'
  | 'GOAL_SETTING'
  | 'ACTIVITY'

declare module '../core/drafts.ts' {
  interface DraftForms {
    [card: `card ${number}`]: string
  }
}

/** One screenful of an activity: a picture, a thought and a button. */
export interface InfoCard {
  id: number
  /** One that the app does not know looks like `DEFAULT`. */
  layout: string
  cardTitle?: string
  /** Markup. */
  cardText?: string
  imageUrl?: string
  imageAltText?: string
  buttonText?: string
  layoutAttributes?: CardAttributes
  /** What stands in the field of a `TEXT_INPUT` card. It follows what the member writes. */
  initialTextInput?: string
}

/** How a card looks and what it adds, each for some layouts only. Colours are names, labels are text keys. */
export interface CardAttributes {
  backgroundcolor?: string
  cardtitlecolor?: string
  defaultimagecolor?: string
  textalign?: string
  cardtitlelabel?: string
  cardsubtitle?: string
  helptexttop?: string
  helptextbottom?: string
  textinputlabel?: string
}

export interface PathProgress {
  pathId: number
  pathDayId: number
  pathDayActivityId: number
  updatedAt: number | string
}

/** The day of a journey that the member works on, also in the tools that it leads to. */
export interface ActiveHomework {
  /** Present when the care team has asked for the day. */
  homeworkId?: number | string
  pathId: number
  pathDayId: number
}

/** Whether a day has helped. */
export interface PathsFeedback {
  pathId: number
  pathDayId: number
  isHelpful: boolean
}

/** What the member wants to get back from worry, in their own words. */
export interface SmartGoal {
  text: string
}
