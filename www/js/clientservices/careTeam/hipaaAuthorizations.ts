import { broadcast } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { createModal } from '../../overlays/createModal.ts'
import { t } from '../../texts.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { LostReplies } from '../core/lostReplies.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { HipaaAuthorization } from './careTeam.ts'
import { CareTeamService } from './careTeamService.ts'
import { ConnectionService } from './connectionService.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The member has put off a connection that needs nothing but their consent. */
    'event:hipaaModalCanceled': undefined
  }
}

export interface HipaaOutcome {
  status: 'authorized' | 'denied'
}

export interface HipaaQuestion {
  authorization: HipaaAuthorization
  /** A request was refused or got lost. The window may stay for another try. */
  onFailure(error: unknown): void
}

const hipaaModal = createModal({
  modalId: 'HIPAAModal',
  load: async () => (await import('../../controllers/careTeam/authorizeHipaa.ts')).authorizeHipaa,
})

/** An organisation asks to be connected with the member, or to use what it knows of their health. */
export class HipaaAuthorizations extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly careTeam = service(CareTeamService)
  private readonly connections = service(ConnectionService)

  /** Rejects with `{ error }` when a request fails, and without a value when the member puts it off. */
  presentHipaaAuthorization(authorization: HipaaAuthorization) {
    return new Promise<HipaaOutcome>((resolve, reject: (reason?: unknown) => void) => {
      const onFailure = (error: unknown) => reject({ error })
      hipaaModal.open({ authorization, onFailure }).then(resolve, reject)
    })
  }

  async authorizeHIPAA(authorizationId: number, userName: string) {
    const { authorizations = [] } = this.careTeam.getConnectionContext()
    const authorization = authorizations.find(({ id }) => id === authorizationId)
    if (authorization?.authorizationType !== 'CONSENT_ONLY')
      return service(LostReplies).send(`authorize ${authorizationId}`, () =>
        this.authHttp.post('/account/authorizeHIPAA', { authorizationId, userName }),
      )
    return this.careTeam.connectToPractitioner(this.invitedBy(authorization).id)
  }

  async connectWithoutHIPAA(authorization: HipaaAuthorization) {
    const { id } = this.invitedBy(authorization)
    await this.authHttp.post(`/account/connect/${id}`, { authorizationId: authorization.id })
    this.greet(authorization)
  }

  /** Keeps what the member has answered. */
  note(authorizationId: number, answer: Pick<HipaaAuthorization, 'authorizedAt' | 'deniedAt'>) {
    const context = this.careTeam.getConnectionContext()
    const authorizations = context.authorizations?.map((authorization) =>
      authorization.id === authorizationId ? { ...authorization, ...answer } : authorization,
    )
    this.careTeam.setConnectionContext({ ...context, authorizations })
  }

  /** What an answer leads to, also when the window was left before the server had it. */
  async follow(authorization: HipaaAuthorization, { status }: HipaaOutcome) {
    if (authorization.authorizationType === 'CONSENT_ONLY' && status === 'authorized')
      return this.greet(authorization)
    await service(OverlayService).showAlert(t('DENY_HIPAA_LOGOUT'), 'OK_GOT_IT', { outlivesSession: true })
    // Whoever refuses has asked for their data to be deleted.
    broadcast('event:loginRequired', { sparesUnsent: status === 'authorized' })
  }

  /** The member is connected with whoever has invited them for the organisation. */
  private greet(authorization: HipaaAuthorization) {
    const practitioner = this.invitedBy(authorization)
    // It ends without the settings when the member signs out meanwhile.
    this.connections.completeConnection(practitioner).catch(() => {})
    if (practitioner.coach) broadcast('event:connectedToCoach')
  }

  private invitedBy({ organizationId }: HipaaAuthorization) {
    // Whose connection was confirmed by a new user context is there no longer as invited.
    const { invitedPractitioners = [], practitioners = [] } = this.careTeam.getConnectionContext()
    const invited = [...invitedPractitioners, ...practitioners].find(
      (practitioner) => practitioner.organizationId === organizationId,
    )
    if (!invited) throw new Error('Nobody of this organisation has invited the member')
    return invited
  }
}
