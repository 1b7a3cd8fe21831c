import { TokenService } from '../../clientservices/core/tokenService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenChangeStart } from '../../router/change.ts'

/**
 * Without a session only the way in is open, whatever address is typed or lies behind the browser's back
 * button. The style library is for developers.
 */
export class SessionGuard extends Controller {
  private readonly tokens = service(TokenService)

  constructor() {
    super()
    this.on('event:screenChangeStart', (change) => this.check(change))
  }

  private check({ target, refuse }: ScreenChangeStart) {
    const isOpen = target.view === 'loginContent' || target.name === 'app.style-library'
    if (!isOpen && !this.tokens.hasToken()) refuse()
  }
}
