import { afterAll, expect, it, vi } from 'vitest'
import type { UserContext } from '../../clientservices/memberSession/userContext.ts'
import { ChatGroups } from '../../clientservices/community/chatGroups.ts'
import { GroupsService } from '../../clientservices/community/groupsService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { CommunityTabCtrl } from './communityTabCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import type { Wishes } from '../../../../server/testing/newMember.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)
const preferences = { completed_social_intro: 'true' }

async function openTab(name: string, lastTab: string, wishes: Wishes) {
  await openApp(server, await server.newMember({ preferences, ...wishes }))
  service(GroupsService).setLastActiveTab(lastTab)
  const open = vi.spyOn(service(RouterService), 'open').mockResolvedValue()
  const browse = vi.spyOn(service(ChatGroups), 'browseCuratedGroups').mockResolvedValue()
  const tab = new CommunityTabCtrl({ name, data: {}, params: {} })
  tab.beforeEnter()
  tab.entered()
  await service(GroupsService).whenRead
  return { tab, open, browse }
}

it.each([
  [{}, 'groups', 'groups', false],
  [{ activeCommunities: false }, 'communities', 'groups', false],
  [{ activeGroups: false }, 'communities', 'communities', false],
  [{ activeGroups: false }, 'groups', 'groups', true],
])(
  'with the features %o and %s as the last tab, it opens %s',
  async (features, lastTab, active, leadsHome) => {
    const context = { featureContext: features } as Partial<UserContext>
    const { tab, open } = await openTab('app.communities', lastTab, { context })
    expect([tab.tabs.length, tab.activeTab]).toEqual([2, active])
    expect(open.mock.calls).toEqual(leadsHome ? [['/app/home']] : [])
  },
)

it('offers chat groups to whoever has none, and lists the others without the hope board', async () => {
  const { browse } = await openTab('app.groups', 'groups', {})
  await vi.waitUntil(() => browse.mock.calls.length === 1)

  const member = await openTab('app.groups', 'groups', { chatGroup: 'Porch', messagesFromCoach: 0 })
  await member.tab.loadGroups(true)
  expect(member.tab.userGroups.map(({ name }) => name)).toEqual(['Porch'])
  expect(member.browse).not.toHaveBeenCalled()
})
