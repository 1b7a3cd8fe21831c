import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { GroupsService } from '../../clientservices/community/groupsService.ts'
import { SocialGates } from '../../clientservices/community/socialGates.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { ToolShortcutsService } from '../../clientservices/shell/toolShortcutsService.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { report, reportBegun, type ItemProps } from './itemProps.ts'

export const openCommunityItem = (props: ItemProps) =>
  props.item.type === 'CHAT_GROUP' ? openChatGroup(props) : openCommunity(props)

/** Looking into a community is no step of the collection: nothing is reported. */
function openCommunity({ item: { name, communityId } }: ItemProps) {
  // It may have been closed since the collection was put together.
  if (!name) {
    const closed = { template: t('COMMUNITY_NOT_AVAILABLE') }
    return void service(OverlayService)
      .modalPopup.alert(closed)
      .catch(() => {})
  }
  if (communityId) service(ToolShortcutsService).goToCommunityById(communityId)
}

async function openChatGroup(props: ItemProps) {
  const navigation = service(NavigationService)
  const collection = navigation.getCurrentState()
  try {
    // It may take a while, and the member may have gone on.
    if ((await canEnter(props)) && navigation.getCurrentState() === collection) await enterChatGroup(props)
  } catch (error) {
    reportUnlessHttp(error, 'A chat group of a collection cannot be opened')
  }
}

/** Joins the group first, where the member has not, and asks for a nickname before that. */
async function canEnter({ item: { groupId, groupCode = '' } }: ItemProps) {
  const groups = service(GroupsService)
  const { userGroups } = await groups.findUserGroups()
  if (userGroups.some(({ id }) => id === groupId)) return true
  if (!(await service(SocialGates).hasNickname())) return false
  userGroups.push(await groups.joinGroup(groupCode))
  return true
}

function enterChatGroup(props: ItemProps) {
  const { groupId, name } = props.item
  const navigation = service(NavigationService)
  if (service(PreferencesService).shouldShowCommunityRules()) {
    // The group says that it has opened, after the rules.
    reportBegun(props, name)
    return navigation.navigate('app.groups-help', { groupId, intro: true }).catch(() => {})
  }
  report(props, name)
  return navigation.navigate('app.group-posts', { groupId }).catch(() => {})
}
