import { service } from '../../foundation/reactive.ts'
import { messaging } from '../../platform/messaging.ts'
import { AnalyticsService } from '../core/analyticsService.ts'
import { Environment } from '../core/environmentService.ts'

/** Messages from outside would open over a video session: they wait from the way in until its screen has ended. */
export const holdMessages = () => messaging.client?.stop()

export function letMessagesCome() {
  service(AnalyticsService).initBraze(service(Environment).getMessagingKey())
}
