import { Service } from '../../foundation/reactive.ts'
import { notAvailable } from '../core/notAvailable.ts'

export class TherapyService extends Service {
  /** The way to a therapist, from the first page to the booking. Fulfilled when it closes. */
  readonly upgradeModal = { open: (): Promise<void> => notAvailable() }
}
