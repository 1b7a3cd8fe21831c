import type { ChangeOptions } from '../../router/change.ts'
import { ToolContextStore, type Tool } from '../toolkit/toolContextStore.ts'
import type { CircleOfSupportContext, Supporter } from './supporter.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:circleOfSupportContextSet': CircleOfSupportContext | null | undefined
    'event:circleOfSupportContextChanged': CircleOfSupportContext | null | undefined
  }
}

const tool: Tool = {
  context: 'circleOfSupportContext',
  items: 'supporters',
  address: '/account/circleSupport',
  mainState: 'app.circle-support',
  wizardState: 'app.circle-support-wizard',
  wizardActivity: 'COMPLETED_ANXIETY_CIRCLE_OF_SUPPORT_WIZARD',
}

/** Who is there for the member, and how. */
export class CircleSupportService extends ToolContextStore<Supporter, CircleOfSupportContext> {
  readonly CONTEXT_SET_EVENT = 'event:circleOfSupportContextSet'
  readonly CONTEXT_CHANGED_EVENT = 'event:circleOfSupportContextChanged'

  protected defineTool() {
    return tool
  }

  setCircleOfSupportContext(context?: CircleOfSupportContext | null) {
    this.hold(context)
  }

  updateCircleOfSupportContext() {
    return this.refetch()
  }

  hasSupporters() {
    return this.hasItems()
  }

  goToCircleSupport(options?: ChangeOptions) {
    return this.open(options)
  }
}
