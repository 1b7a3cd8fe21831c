import { Environment } from '../../clientservices/core/environmentService.ts'
import { signOut } from '../../clientservices/memberSession/signOut.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** For developers: moves the app to another server. */
export class EnvironmentCtrl extends ScreenCtrl {
  private readonly environment = service(Environment)
  readonly environments = this.environment.getAvailableEnvs().map((name) => ({ value: name, text: name }))
  selectedEnv = this.environment.getEnvName()

  async selectedEnvChanged(name: string) {
    this.selectedEnv = name
    const isConfirmed = await service(OverlayService).popup.confirm({
      template: `You are about to switch to the ${name} environment. You will be automatically logged out.`,
    })
    if (!isConfirmed) return void (this.selectedEnv = this.environment.getEnvName())
    // First, so that the old server hears of it.
    await signOut('account')
    this.environment.loadEnv(name)
  }
}
