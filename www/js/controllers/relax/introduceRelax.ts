import { AccountService } from '../../clientservices/account/accountService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { service } from '../../foundation/reactive.ts'

/** On the member's first visit, by whatever way it leads in. */
export function introduceRelax() {
  const account = service(AccountService)
  if (!account.isLoggedIn() || account.getUserPreference('completed_relax_intro') === 'true') return
  const remember = () => void account.setUserPreference('completed_relax_intro', 'true')
  service(ShellService).showActivityIntroModal('relax', remember)
}
