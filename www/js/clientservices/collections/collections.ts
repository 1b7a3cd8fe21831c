/** A small library of texts, media and tools on one subject. */
export interface ContentCollection {
  id: number
  name: string
  description: string
  image: string
  images?: SizedImage[]
  authorImage: string
  authorName: string
  /** The public address by which it is shared, where that is allowed. */
  deepLinkUrl: string
  deepLinkEnabled: boolean

  // What the app adds to one that it shows:
  sections?: CollectionSection[]
  relatedCollections?: ContentCollection[]
  displayImageUrl?: string
  rowDisplayImageUrl?: string
}

export interface CollectionCategory {
  name: string
  collections: ContentCollection[]
}

export interface CollectionSection {
  id: number
  items: ContentItem[]
}

/** Which members are there depends on its type. */
export interface ContentItem {
  id: number
  type: ContentItemType
  title?: string
  text?: string
  fontSize?: string
  color?: string
  description?: string
  imageUrl?: string
  images?: SizedImage[]
  altText?: string
  caption?: string
  brightcoveId?: string
  audioUrl?: string
  /** What a sound or a film says, as plain text. */
  script?: string
  url?: string
  /** A path inside the app. */
  mobileDeepLink?: string
  meditationId?: number
  habitId?: number
  thoughtType?: string
  guidedJourneyId?: number
  toolKitType?: 'CALM_REMINDERS' | 'CIRCLE_OF_SUPPORT' | 'SLEEP_ROUTINE'
  communityId?: number
  groupId?: number

  // What the app adds, from the tool that the item leads into:
  name?: string
  /** As it is shown; a habit's `name` is the one that it is known by. */
  nameDisplay?: string
  shortDescription?: string
  activityId?: number
  groupCode?: string
}

/** What the member has done with an item. */
export interface CollectionInteraction {
  itemId: number
  title: string
  type: ContentItemType
  /** Only begun: it is done when another screen says so. */
  isExternal: boolean
}

/** A collection that the member has left, as they left it. */
export interface CachedCollection {
  collection: ContentCollection
  /** In pixels. */
  scrollPosition: number
}

export interface Page<Entry> {
  content: Entry[]
  totalPages: number
}

export interface SizedImage {
  /** In pixels. */
  width: number
  image: string
}

/** What an item of a collection is; most kinds open a tool. */
export type ContentItemType =
  | 'TEXT'
  | 'HEADER'
  | 'IMAGE'
  | 'BRIGHTCOVE_VIDEO'
  | 'AUDIO'
  | 'URL'
  | 'DEEP_LINK'
  | 'MEDITATION'
  | 'HABIT'
  | 'GOAL'
  | 'THOUGHT'
  | 'HOPE'
  | 'MOOD'
  | 'GUIDED_JOURNEY'
  | 'TOOL_KIT'
  | 'COMMUNITY'
  | 'CHAT_GROUP'

/** The item that has sent the member into a tool, until the tool reports that it is done. */
export interface ExternalCollectionActivity {
  collection: number
  item: number
  title: string
  itemType: ContentItemType
  isCompleted: boolean
}
