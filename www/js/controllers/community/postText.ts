// Heavy: import this file only from screens that load later.
import { toRaw } from 'vue'
import type { PostOrComment } from '../../clientservices/community/groups.ts'
import { linkifyString } from '../../helpers/linkify.ts'

/** So much of a post shows in a list of many. */
export const REDUCED_TITLE_LENGTH = 140
/** On its own screen: more than members can write. */
export const WHOLE_TITLE_LENGTH = 512

const made = new WeakMap<object, Map<number, { title: string; markup: string }>>()

/**
 * The text of a post as markup, cut behind the word that reaches the limit. Automated messages bring markup of
 * their own; what members write is shown by `<html-content from-member>`.
 */
export function getPostTitle(
  post: Pick<PostOrComment, 'title' | 'creatorId'>,
  longest = Infinity,
  mentionableUsers?: { nickname: string }[],
) {
  const { title, creatorId } = post
  if (creatorId === 0) return title
  // They change with the comments that are loaded.
  if (mentionableUsers) return linkifyString(shortened(title, longest), mentionableUsers)
  // A list asks for it with every redraw.
  const known = made.get(toRaw(post)) ?? new Map<number, { title: string; markup: string }>()
  const found = known.get(longest)
  if (found?.title === title) return found.markup
  const markup = linkifyString(shortened(title, longest))
  made.set(toRaw(post), known.set(longest, { title, markup }))
  return markup
}

function shortened(text: string, longest: number) {
  if (text.length <= longest) return text
  const blank = text.slice(longest).search(/\s/)
  const kept = text.slice(0, blank < 0 ? longest : longest + blank)
  // The dots promise more behind a tap.
  if (longest > REDUCED_TITLE_LENGTH) return kept
  return kept + (kept.endsWith('.') ? '..' : '...')
}

/** Where an automated message names a hosted film, its words become the link to it: see `videoCompile`. */
export function withVideoLinks(markup: string) {
  return markup.replace(
    /\{\{link\s?id=(\d*)\}\}(.*?)\{\{\/link\}\}/g,
    (_marker, id: string, label: string) => `<a name="VideoLink" href="#${id}">${label}</a>`,
  )
}
