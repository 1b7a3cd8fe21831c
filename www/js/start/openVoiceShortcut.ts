import { AccountService } from '../clientservices/account/accountService.ts'
import { NavigationService } from '../clientservices/shell/navigationService.ts'
import { ShellService } from '../clientservices/shell/shellService.ts'
import { service } from '../foundation/reactive.ts'
import { voiceShortcuts } from '../platform/voiceShortcuts.ts'

/** Opens what the member has asked the voice assistant for. */
export async function openVoiceShortcut() {
  if (!voiceShortcuts.client || !service(AccountService).isLoggedIn()) return
  const navigation = service(NavigationService)
  switch (await voiceShortcuts.client.takeOpened()) {
    case 'tarnwick-meditate':
      return navigation.goToRelax({ backState: 'app.home' })
    case 'tarnwick-habit':
      return navigation.goToHabits()
    case 'tarnwick-goal':
      return navigation.goToGoals()
    case 'tarnwick-thought':
      return navigation.goToThoughts()
    case 'tarnwick-hope':
      return service(ShellService).goToPersonalFeed(undefined, undefined, 'app.home')
  }
}
