import { Service, service } from '../../foundation/reactive.ts'
import { device } from '../../platform/device.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'

/** What the server knows of this phone. */
export class DeviceService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)

  /** Goes with each sign-in. Empty where the phone tells nothing about itself. */
  get deviceInfo() {
    return device.info ? { ...device.info, appVersion: this.environment.getAppVersion() } : {}
  }

  registerGCMToken(token: string) {
    return this.authHttp.post('/account/gcmToken', token, { sets: 'push token' })
  }

  registerAPNSToken(token: string) {
    return this.authHttp.post('/account/apnsToken', token, { sets: 'push token' })
  }

  /** Tells the server that the app went to the background. */
  setOffline() {
    return this.authHttp.post('/account/setOffline')
  }

  ping() {
    return this.authHttp.get('/ping')
  }
}
