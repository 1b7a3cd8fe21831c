import type { PlainKey } from '../../platform/plainKeys.ts'
import { plainStore } from '../../platform/plainStore.ts'
import type { ExternalAction } from './externalActions.ts'

/** The forms that a link can have. Mails and pushes name them alike, and all of it is text from outside. */
export interface LinkData {
  url?: unknown
  function?: unknown
  functionParams?: unknown
  event?: unknown
  /** The details of the event: a record, or its JSON text. */
  eventData?: unknown
}

/** Links wait here, one of each form, until the app can follow them; also while it does not run. */
export const parkedLinks = {
  parkAddress(url: unknown) {
    plainStore.set('externalLoadURL', String(url))
  },
  parkFunction({ function: name, functionParams }: LinkData) {
    plainStore.set('externalCallFunction', String(name))
    if (functionParams) plainStore.set('externalCallFunctionParams', String(functionParams))
    else plainStore.remove('externalCallFunctionParams')
  },
  parkEvent({ event, eventData }: LinkData) {
    parkedLinks.parkAction({ ...recordOf(eventData), id: String(event) })
  },
  parkAction(action: ExternalAction) {
    plainStore.set('externalLoadAction', JSON.stringify(action))
  },

  takeAddress: () => take('externalLoadURL'),
  takeAction() {
    const action = take('externalLoadAction')
    return action && (JSON.parse(action) as ExternalAction)
  },
  takeFunction() {
    const params = take('externalCallFunctionParams')
    const name = take('externalCallFunction')
    return name && { name, params }
  },
}

function take(key: PlainKey) {
  const value = plainStore.get(key)
  plainStore.remove(key)
  return value
}

function recordOf(data: unknown): object {
  if (typeof data === 'string') {
    try {
      return recordOf(JSON.parse(data) ?? {})
    } catch {
      console.warn('There was an error parsing the event data.')
    }
  }
  return typeof data === 'object' && data !== null && !Array.isArray(data) ? data : {}
}
