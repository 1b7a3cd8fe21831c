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
