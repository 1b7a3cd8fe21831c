import { Service } from '../../foundation/reactive.ts'
import { reportCaught } from '../../foundation/errors.ts'
import { health } from '../../platform/health.ts'
import { readHealthKitData } from './healthImport.ts'

/** 28 days, in seconds: nobody has meditated that long. */
const LONGEST_SESSION = 2_419_200

/** Between the phone's health data and the habits. The phone is asked for permission once at a time. */
export class HealthExchange extends Service {
  private isRequesting = false

  async import() {
    // Phones do not tell whether it may be read: without permission there is nothing to read.
    if ((await this.ask()) !== 'missing') await readHealthKitData()
  }

  async saveMindfulMinutes(seconds: number) {
    if (seconds >= LONGEST_SESSION) {
      reportCaught(new Error('Exceeded maximum mindful minutes'), `${seconds} seconds`)
      return
    }
    if ((await this.ask()) === 'granted') await health.saveMindfulSession(seconds)
  }

  access() {
    return health.access()
  }

  private async ask() {
    if (this.isRequesting) return 'missing'
    this.isRequesting = true
    try {
      return await health.requestAccess()
    } finally {
      this.isRequesting = false
    }
  }
}
