import { AccountService } from '../../clientservices/account/accountService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { service } from '../../foundation/reactive.ts'

const REMEMBERED_AS = {
  relax: 'completed_relax_intro',
  thoughts: 'completed_rethink_intro',
  health: 'completed_habits_intro',
} as const

/** Says what a tool is for on the member's first visit, by whatever way it leads in. */
export function introduceTool(tool: keyof typeof REMEMBERED_AS) {
  const account = service(AccountService)
  const key = REMEMBERED_AS[tool]
  if (!account.isLoggedIn() || account.getUserPreference(key) === 'true') return
  const remember = () => void account.setUserPreference(key, 'true')
  service(ShellService).showActivityIntroModal(tool, remember)
}
