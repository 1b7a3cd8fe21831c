import type {
  CollectionInteraction,
  ContentItem,
  ContentItemType,
} from '../../clientservices/collections/collections.ts'

/** What an item of a collection is shown with. */
export interface ItemProps {
  item: ContentItem
  collectionId: number
  homeworkId?: number | null | undefined
  /** Also works once the collection has been left: tools open first. */
  hasInteracted: (interaction: CollectionInteraction) => void
}

/** Done with the tap. */
export const report = ({ item, hasInteracted }: ItemProps, title = '') =>
  hasInteracted({ ...identity(item), title, isExternal: false })

/** Done when another screen says so. */
export const reportBegun = ({ item, hasInteracted }: ItemProps, title = '') =>
  hasInteracted({ ...identity(item), title, isExternal: true })

const identity = ({ id, type }: { id: number; type: ContentItemType }) => ({ itemId: id, type })
