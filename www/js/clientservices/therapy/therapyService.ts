import { Service } from '../../foundation/reactive.ts'
import { notBuiltYet } from '../core/notBuiltYet.ts'

export class TherapyService extends Service {
  /** The way to a therapist, from the first page to the booking. Fulfilled when it closes. */
  readonly upgradeModal = { open: (): Promise<void> => notBuiltYet() }
}
