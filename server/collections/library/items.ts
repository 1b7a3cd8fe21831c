/*
 * Turns short calls into the collection and item objects that the category files are made of. Each
 * helper fixes the type of its item and fills in what can be derived from a name: picture
 * addresses, scripts, page titles or the id of an exercise. This happens once, when the category
 * files load. Item ids, group ids and the language of a page address depend on place or request
 * and are added when the content is served.
 */
import type {
  ContentCollection,
  ContentItem,
} from '../../../www/js/clientservices/collections/collections.ts'
import { picture } from '../../pictures/pictures.ts'
import { catalogue } from '../../relax/catalogue.ts'
import { pageAddress, pages, type PageName } from '../pages.ts'
import { recordingAddress, recordings, type Recording } from '../recordings.ts'

export interface Collection extends Omit<ContentCollection, 'sections'> {
  category: string
  /** Each list is a section of the screen. */
  sections: Item[][]
}

type Item = Omit<ContentItem, 'id'>
type Pictured = Parameters<typeof picture>

/**
 * Takes shown out of the input, so that only the addresses made from it reach the record. The id
 * comes from the caller and is repeated in deepLinkUrl.
 */
export function collection({
  shown,
  ...rest
}: Pick<Collection, 'id' | 'category' | 'name' | 'description' | 'sections'> & {
  shown: Pictured
}): Collection {
  const { imageUrl, images } = pictured(shown)
  return {
    ...{ ...rest, image: imageUrl, images },
    authorName: 'The Hollbrin team',
    authorImage: picture('dawn', 3),
    deepLinkUrl: `https://www.tarnwick.example/collections/${rest.id}`,
    deepLinkEnabled: true,
  }
}

export const header = (text: string): Item => ({ type: 'HEADER', text, fontSize: 'H2' })

export const words = (text: string): Item => ({ type: 'TEXT', text })

export const image = (shown: Pictured, altText: string, caption?: string): Item => ({
  ...{ type: 'IMAGE', altText, caption },
  ...pictured(shown),
})

/**
 * One name yields both sound and script, so they belong together. The paragraphs are joined with a
 * blank line between them, as film scripts are written by hand.
 */
export const audio = (title: string, name: Recording): Item => ({
  ...{ type: 'AUDIO', title, audioUrl: recordingAddress(name) },
  script: recordings[name].join('\n\n'),
})

/** One of the films that the video host has. */
export const film = (title: string, brightcoveId: string, shown: Pictured, script: string): Item => ({
  ...{ type: 'BRIGHTCOVE_VIDEO', title, brightcoveId, script },
  ...pictured(shown),
})

/**
 * The address carries no language yet. The content route appends ?language=, so it must not
 * already contain a query.
 */
export const page = (name: PageName, shown: Pictured, altText: string): Item => ({
  ...{ type: 'URL', title: pages[name].title, url: pageAddress(name), altText },
  ...pictured(shown),
})

export const link = (title: string, mobileDeepLink: string, shown: Pictured): Item => ({
  ...{ type: 'DEEP_LINK', title, mobileDeepLink },
  ...pictured(shown),
})

/** By the name of the activity that it counts as. */
export const meditation = (activity: string): Item => ({
  type: 'MEDITATION',
  meditationId: catalogue.find((exercise) => exercise.activity!.activity === activity)!.id,
})

export const habit = (habitId: number, description: string): Item => ({ type: 'HABIT', habitId, description })

export const thought = (thoughtType: string): Item => ({ type: 'THOUGHT', thoughtType })

export const goal = (title: string, description: string): Item => ({ type: 'GOAL', title, description })

export const journey = (guidedJourneyId: number): Item => ({ type: 'GUIDED_JOURNEY', guidedJourneyId })

export const tool = (toolKitType: Item['toolKitType'], description: string): Item => ({
  ...{ type: 'TOOL_KIT', toolKitType, description },
})

/**
 * One object shared by all lists that name it. Copy it before changing anything, as the content
 * route does when it adds an id.
 */
export const mood: Item = { type: 'MOOD' }

export const hopeBoard: Item = { type: 'HOPE' }

export const community = (communityId: number): Item => ({ type: 'COMMUNITY', communityId })

/** By the code with which members join it: its id differs from server to server. */
export const chatGroup = (groupCode: string): Item => ({ type: 'CHAT_GROUP', groupCode })

function pictured(shown: Pictured) {
  const address = picture(...shown)
  return { imageUrl: address, images: [{ width: 768, image: address }] }
}
