import { Service } from '../../foundation/reactive.ts'

/** What happened in the video rooms, for the server. */
export class SessionLoggerService extends Service {
  preserveEventLogs() {}

  logEventsFromStorage() {}
}
