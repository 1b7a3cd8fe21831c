import { textOr } from '../../texts.ts'
import { communityKey, type Group } from './groups.ts'

/** In pixels, at least: the large tile of a community, and its row in a list. */
const IMAGE_WIDTHS = { COMMUNITY_FEATURE: 768, COMMUNITY_ROW: 384 }

/** In the member's language, where we have written it. */
export const getCommunityName = ({ name }: Group) => textOr(communityKey(name), name)

export const getCommunityDescription = ({ name, description = '' }: Group) =>
  textOr(communityKey(`${name}_DESCRIPTION`), description)

/** The smallest that is wide enough. */
export function getCommunityImage(type: keyof typeof IMAGE_WIDTHS, { images = [], imageUrl }: Group) {
  if (images.length === 0) return undefined
  const bySize = [...images].sort((one, other) => one.width - other.width)
  return bySize.find(({ width }) => width >= IMAGE_WIDTHS[type])?.image || imageUrl
}

/** The chat groups that are offered, under each of their categories. Those that the member is in are left out. */
export function initializeCuratedGroups(groups: readonly Group[], joined: readonly Group[]) {
  const categories = new Map<string, Group[]>()
  for (const group of groups) {
    if (joined.some(({ id }) => String(id) === String(group.id))) continue
    for (const name of (group.curatedCategories || 'Other').split(';'))
      categories.set(name, [...(categories.get(name) ?? []), group])
  }
  return [...categories]
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .map(([name, members]) => ({
      name,
      groups: members.sort((one, other) => one.name.localeCompare(other.name)),
    }))
}
