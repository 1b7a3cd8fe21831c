import { AccountService } from '../../clientservices/account/accountService.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { service } from '../../foundation/reactive.ts'

const REMEMBERED_AS = {
  relax: 'completed_relax_intro',
  thoughts: 'completed_rethink_intro',
  health: 'completed_habits_intro',
  hope: 'completed_hope_intro',
} as const

/** Says what a tool is for on the member's first visit, by whatever way it leads in. */
export function introduceTool(tool: keyof typeof REMEMBERED_AS) {
  const account = service(AccountService)
  const preferences = service(PreferencesService)
  const key = REMEMBERED_AS[tool]
  if (!account.isLoggedIn() || preferences.getUserPreference(key) === 'true') return
  const remember = () => void preferences.setUserPreference(key, 'true')
  service(ShellService).showActivityIntroModal(tool, remember)
}
