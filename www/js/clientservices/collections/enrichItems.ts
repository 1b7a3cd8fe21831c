// Heavy: import this file only from screens that load later.
import { service } from '../../foundation/reactive.ts'
import { keyOrText, t, textOr, type TextKey } from '../../texts.ts'
import {
  getCommunityDescription,
  getCommunityImage,
  getCommunityName,
} from '../community/communityDisplay.ts'
import { GroupsService } from '../community/groupsService.ts'
import { reportUnlessHttp } from '../core/httpReply.ts'
import { HabitsService } from '../habits/habitsService.ts'
import { HabitTexts } from '../habits/habitTexts.ts'
import { PathService } from '../paths/pathService.ts'
import { RelaxService } from '../relax/relaxService.ts'
import { ThoughtsService } from '../thoughts/thoughtsService.ts'
import type { ContentItem, ContentItemType } from './collections.ts'

type Naming = (item: ContentItem) => Partial<ContentItem> | undefined

/** Items say only which exercise or habit they mean: its name in the member's language is known here. */
const namings: Partial<Record<ContentItemType, Naming>> = {
  HABIT({ habitId = 0 }) {
    const habits = service(HabitsService)
    const habit = habits.getAccountHabitById(habitId) ?? habits.getPotentialAccountHabitById(habitId)
    return habit && { name: habit.name, nameDisplay: service(HabitTexts).getHabitName(habit) }
  },
  THOUGHT({ thoughtType = '' }) {
    const activity = service(ThoughtsService).getActivityByName(thoughtType.toLowerCase())
    return (
      activity && {
        name: keyOrText(activity.activityDisplay),
        shortDescription: textOr(`THOUGHTS_ACTIVITY_${thoughtType}_SHORT_DESCRIPTION`, ''),
      }
    )
  },
  HOPE: () => ({
    name: t('HOPE_COLLECTION_ITEM_NAME'),
    shortDescription: t('HOPE_COLLECTION_ITEM_SHORT_DESCRIPTION'),
  }),
  GUIDED_JOURNEY({ guidedJourneyId = 0 }) {
    const path = service(PathService).getPathById(guidedJourneyId)
    return path && { name: keyOrText(path.name), shortDescription: keyOrText(path.byline) }
  },
  TOOL_KIT: ({ toolKitType }) => toolKitType && { name: t(toolKitType satisfies TextKey) },
}

/** Fulfilled when each item can be shown. What is not known keeps what the server has sent. */
export async function enrichItems(items: ContentItem[]) {
  for (const item of items) Object.assign(item, namings[item.type]?.(item))
  const ofType = (wanted: ContentItemType) => items.filter(({ type }) => type === wanted)
  await Promise.all([
    nameMeditations(ofType('MEDITATION')),
    nameCommunities(ofType('COMMUNITY')).catch(reportUnnamed),
    nameChatGroups(ofType('CHAT_GROUP')).catch(reportUnnamed),
  ])
}

const reportUnnamed = (error: unknown) => reportUnlessHttp(error, 'Groups of a collection have no names')

async function nameMeditations(items: ContentItem[]) {
  const meditations = items.length > 0 ? await service(RelaxService).getMeditations() : []
  for (const item of items) {
    const meditation = meditations.find(({ id }) => id === item.meditationId)
    if (!meditation) continue
    const { activityId, title, shortDescription } = meditation
    Object.assign(item, { activityId, title, shortDescription })
  }
}

async function nameCommunities(items: ContentItem[]) {
  if (items.length === 0) return
  const { publicGroups } = await service(GroupsService).findPublicGroups()
  for (const item of items) {
    const community = publicGroups.find(({ id }) => id === item.communityId)
    if (!community) continue
    item.name = getCommunityName(community)
    item.description = getCommunityDescription(community)
    item.imageUrl = getCommunityImage('COMMUNITY_ROW', community)
  }
}

async function nameChatGroups(items: ContentItem[]) {
  if (items.length === 0) return
  const groups = await service(GroupsService).findChatGroupsById(items.map(({ groupId = 0 }) => groupId))
  for (const item of items) {
    const group = groups.find(({ id }) => id === item.groupId)
    if (group)
      Object.assign(item, { name: group.name, description: group.description, groupCode: group.code })
  }
}
