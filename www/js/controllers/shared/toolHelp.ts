import { shortcutTo } from '../../clientservices/activities/activityShortcuts.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { TabsService } from '../../clientservices/shell/tabsService.ts'
import { ToolShortcutsService } from '../../clientservices/shell/toolShortcutsService.ts'
import { HELP_CENTER } from '../../environments/publicPages.ts'
import { service } from '../../foundation/reactive.ts'
import { menu } from '../../overlays/menu.ts'
import { voiceShortcuts } from '../../platform/voiceShortcuts.ts'
import { t } from '../../texts.ts'

const ABOUT = {
  relax: 'ABOUT_MEDITATION',
  thoughts: 'ABOUT_THOUGHTS',
  goals: 'ABOUT_GOALS',
  health: 'ABOUT_HEALTH',
  hope: 'ABOUT_HOPE',
} as const

/** What a tool offers to those who want to know more, as the options of a sheet. */
export function toolHelp(tool: keyof typeof ABOUT) {
  // There is none for thoughts.
  const hasCommunity = tool !== 'thoughts' && !service(TabsService).hideCommunitiesTab()
  return {
    titleText: t('HELP_LINKS'),
    ...menu([
      {
        text: t(ABOUT[tool]),
        icon: 'help',
        run: () => service(ShellService).showActivityIntroModal(tool),
      },
      tool !== 'hope' && {
        text: t('VIEW_COMMON_QUESTIONS'),
        icon: 'file',
        run: () => service(GeneralService).openInAppBrowserURL(`${HELP_CENTER}/${tool}`, '_blank'),
      },
      hasCommunity && {
        text: t(tool === 'hope' ? 'EXPLORE_GRATITUDE_COMMUNITY' : 'EXPLORE_THE_COMMUNITY'),
        icon: 'community',
        run: () => service(ToolShortcutsService).goToCommunity(tool === 'hope' ? 'gratitude' : tool),
      },
      service(Environment).canUseSiriNotifications() && {
        text: t('CREATE_SIRI_SHORTCUT'),
        icon: 'plus',
        run: () => voiceShortcuts.client?.present(shortcutTo(tool)),
      },
    ]),
  }
}
