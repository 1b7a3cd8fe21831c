import { Service, service } from '../../foundation/reactive.ts'
import { Environment } from '../core/environmentService.ts'

/** The phone's health data. What reads and writes them is heavy, and only for iPhones. */
export class HealthKitService extends Service {
  private readonly environment = service(Environment)

  /** Imports what is new there. Fulfilled when that is done, at once where there is none. */
  async initHealthKit() {
    await (await this.exchange())?.import()
  }

  /** Whether the phone shares its health data; `missing` where there is none. */
  async checkHealthKitAuth() {
    return (await this.exchange())?.access() ?? 'missing'
  }

  /** Adds a finished exercise. */
  async saveMindfulMinutes(seconds: number) {
    await (await this.exchange())?.saveMindfulMinutes(seconds)
  }

  private async exchange() {
    if (!this.environment.isIos()) return undefined
    return service((await import('./healthExchange.ts')).HealthExchange)
  }
}
