import { Service } from '../../foundation/reactive.ts'
import type { OfflineQueue } from './offlineQueue.ts'

/** All queues of the app. Each enters itself here when its service is made. */
export class OfflineQueues extends Service {
  private readonly queues: Pick<OfflineQueue<never>, 'restore' | 'clear' | 'isSent'>[] = []

  register(queue: Pick<OfflineQueue<never>, 'restore' | 'clear' | 'isSent'>) {
    this.queues.push(queue)
  }

  /** The server has every change that it can take for now: its copy may replace what the app holds. */
  get isSent() {
    return this.queues.every((queue) => queue.isSent)
  }

  /** With the start-up reads. */
  async restore() {
    await Promise.all(this.queues.map((queue) => queue.restore()))
  }

  /** At sign-out. */
  clear() {
    for (const queue of this.queues) queue.clear()
  }
}
