import { Service, service } from '../../foundation/reactive.ts'
import { RouterService } from './routerService.ts'

/** What mails, pushes and cards lead to. */
export class LinksService extends Service {
  private readonly router = service(RouterService)

  /** Opens an address inside the app, in its own tab. */
  openURL(address: string) {
    void this.router.open(address)
  }

  /** Follows the link or push that has waited for the app to be ready. */
  checkExternalTriggers() {}
}
