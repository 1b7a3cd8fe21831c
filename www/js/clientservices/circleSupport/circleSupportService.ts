import { service } from '../../foundation/reactive.ts'
import type { ChangeOptions } from '../../router/change.ts'
import { t } from '../../texts.ts'
import { Drafts } from '../core/drafts.ts'
import { ToolContextStore, withAdded, type Tool } from '../toolkit/toolContextStore.ts'
import type { CircleOfSupportContext, NewSupporter, Supporter, SupporterRole } from './supporter.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:circleOfSupportContextSet': CircleOfSupportContext | null | undefined
    'event:circleOfSupportContextChanged': CircleOfSupportContext | null | undefined
  }
}
declare module '../core/drafts.ts' {
  interface DraftForms {
    /** People whom the member has named in the wizard and the server does not have yet. */
    newSupporters: NewSupporter[]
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
  private readonly drafts = service(Drafts)

  protected defineTool() {
    return tool
  }

  setCircleOfSupportContext(context?: CircleOfSupportContext | null) {
    this.hold(context)
  }

  updateCircleOfSupportContext() {
    return this.refetch()
  }

  /** Those that are held: copy them before a screen changes them. */
  getSupporters() {
    return this.items
  }

  hasSupporters() {
    return this.hasItems()
  }

  getSupporterById(id: number) {
    return this.itemById(id)
  }

  /** The ways to help that a member can choose from. */
  getRoles(): SupporterRole[] {
    const { systemSupporterRoles = [], userSupporterRoles = [] } = this.context ?? {}
    return [...systemSupporterRoles, ...userSupporterRoles]
  }

  /** This, and the changes below, reject once the member has been told. */
  async createSupporter(supporter: NewSupporter) {
    const adding = this.addOnce(supporter.localId, supporter, () => this.post(supporter))
    const created = await this.showing(adding, 'CIRCLE_SUPPORT_ONE_CREATE_ERROR')
    this.forgetDrafts(({ localId }) => localId === supporter.localId)
    return created
  }

  protected contentOf({ name, supporterRoles = [] }: Supporter) {
    return JSON.stringify([name.trim(), supporterRoles.map(({ id }) => id).sort()])
  }

  /** One after another. What the server has taken is held, also when it refuses the next. */
  async postSupporters(supporters: readonly NewSupporter[]) {
    try {
      for (const supporter of supporters) {
        const added = await this.addOnce(supporter.localId, supporter, () => this.postSupporter(supporter))
        this.holdItems((items) => withAdded(items, added))
      }
    } finally {
      await this.follow((items) => items)
    }
  }

  async postSupporter(supporter: NewSupporter) {
    const { data } = await this.authHttp.post<Supporter>(this.itemsAddress, supporter)
    this.forgetDrafts(({ localId }) => localId === supporter.localId)
    return data
  }

  /** Nobody who stands in the circle is still to be added: only the reply has got lost. */
  protected override hold(context: CircleOfSupportContext | null | undefined) {
    const isNews = super.hold(context)
    this.forgetDrafts(({ name }) => this.getSupporters().some((supporter) => supporter.name === name))
    return isNews
  }

  private forgetDrafts(isAdded: (supporter: NewSupporter) => boolean) {
    const left = this.drafts.get('newSupporters')?.filter((supporter) => !isAdded(supporter))
    if (left?.length) this.drafts.keep('newSupporters', left)
    else this.drafts.drop('newSupporters')
  }

  updateSupporterName(id: number, name: string) {
    return this.update(id, { name })
  }

  updateSupporterRoles(id: number, supporterRoles: SupporterRole[]) {
    return this.update(id, { supporterRoles })
  }

  /** Rejects when the member keeps the supporter, or the server does. */
  async removeSupporter(id: number) {
    await this.overlays.modalPopup.confirm({
      title: t('ARE_YOU_SURE'),
      template: t('REMOVE_SUPPORTER_CONFIRM'),
      confirmText: t('REMOVE_SUPPORTER_CONFIRM_BUTTON'),
      isDeletion: true,
    })
    await this.showing(this.delete(id), 'CIRCLE_SUPPORT_SPONSOR_REMOVE_ERROR')
  }

  goToCircleSupport(options?: ChangeOptions) {
    return this.open(options)
  }

  goToCircleSupportWizard() {
    return this.navigation.navigate('app.circle-support-wizard')
  }

  goToSupporterSetName() {
    return this.navigation.navigate('app.supporter-name')
  }

  goToSupporterSetRoles(supporter: NewSupporter) {
    return this.navigation.navigate('app.supporter-roles', { supporter })
  }

  goToSupporterEdit(id: number) {
    return this.navigation.navigate('app.supporter-edit', { id })
  }

  goToCircleSupportEditName(id: number) {
    return this.navigation.navigate('app.supporter-edit-name', { id })
  }

  goToWizardSupporterSetNames() {
    return this.navigation.navigate('app.wizard-supporter-names')
  }

  goToWizardSupporterSetRoles(supporterRouteId: number, supporters: NewSupporter[]) {
    return this.navigation.navigate('app.wizard-supporter-roles', { supporterRouteId, supporters })
  }

  private update(id: number, changes: Partial<Supporter>) {
    const update = this.change(id, (supporter) => ({ ...supporter, ...changes }))
    return this.showing(update, 'CIRCLE_SUPPORT_SPONSOR_UPDATE_ERROR')
  }
}
