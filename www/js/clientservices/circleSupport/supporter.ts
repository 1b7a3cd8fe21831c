import { copyOf } from '../../helpers/copyOf.ts'
import type { ToolItem } from '../toolkit/toolContextStore.ts'

export interface CircleOfSupportContext {
  supporters: Supporter[]
  systemSupporterRoles?: SupporterRole[]
  /** Those of the member's own. */
  userSupporterRoles?: SupporterRole[]
}

export interface Supporter extends ToolItem {
  id: number
  name: string
  phoneNumber?: string
  supporterRoles: SupporterRole[]
}

/** One that the server does not have yet. It knows by the local id what comes twice. */
export interface NewSupporter extends Omit<Supporter, 'id'> {
  localId: string
  /** Its place among those that the wizard adds together. */
  routeId?: number
}

/** A way in which somebody helps. */
export interface SupporterRole {
  id: number
  title: string
}

export const newSupporter = (name = ''): NewSupporter => ({
  localId: crypto.randomUUID(),
  name,
  phoneNumber: '',
  supporterRoles: [],
})

/** Under another name it is somebody else: the server may have the one who was begun already. */
export const asNamed = (begun: NewSupporter | undefined, name: string) =>
  begun?.name === name ? copyOf(begun) : newSupporter(name)
