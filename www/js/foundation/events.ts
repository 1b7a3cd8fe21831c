import type { AppEvents } from '../appEvents.ts'
import { reportCaught } from './errors.ts'

export type EventName = keyof AppEvents
type Payload<E extends EventName> = undefined extends AppEvents[E]
  ? [payload?: AppEvents[E]]
  : [payload: AppEvents[E]]
type Listener<E extends EventName> = (payload: AppEvents[E]) => void

/** The steps of the start. Who is made later can still learn that they have passed. */
const START_EVENTS = [
  'event:accessibilityServiceInitialized',
  'event:initializedFromStorage',
  'event:userContextInitialized',
] as const
export type StartEvent = (typeof START_EVENTS)[number]

const listeners = new Map<string, Set<(payload: unknown) => void>>()
const passed = new Map<string, unknown>()

/** Calls the listener on every occurrence of the event until the returned function is called. */
export function on<E extends EventName>(event: E, listener: Listener<E>): () => void {
  // A fresh function for each registration: the same listener may be registered twice.
  const entry = (payload: unknown) => listener(payload as AppEvents[E])
  if (!listeners.has(event)) listeners.set(event, new Set())
  listeners.get(event)!.add(entry)
  return () => listeners.get(event)?.delete(entry)
}

/** The same, and at once where this step of the start has already passed. */
export function onNowOrLater<E extends StartEvent>(event: E, listener: Listener<E>): () => void {
  if (passed.has(event)) listener(passed.get(event) as AppEvents[E])
  return on(event, listener)
}

/** Calls the function, without the payload, on the next occurrence only. */
export function once(event: EventName, run: () => void): () => void {
  const stop = on(event, () => {
    stop()
    run()
  })
  return stop
}

/** Reaches every listener, in order of registration, before it returns. */
export function broadcast<E extends EventName>(event: E, ...[payload]: Payload<E>) {
  if ((START_EVENTS as readonly string[]).includes(event)) passed.set(event, payload)
  const current = listeners.get(event) ?? new Set()
  for (const listener of [...current]) {
    // One that an earlier listener has just removed is not called any more.
    if (!current.has(listener)) continue
    try {
      listener(payload)
    } catch (error) {
      reportCaught(error, `A listener of ${event} failed`)
    }
  }
}

/** For tests. */
export function forgetListeners() {
  listeners.clear()
  passed.clear()
}
