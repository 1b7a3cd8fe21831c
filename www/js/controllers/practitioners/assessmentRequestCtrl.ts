/*
 * Holds the state of a form that creates or changes a client's assessment request, and sends it.
 * Both ways into the form end in open, which copies the values and clears the previous outcome.
 * Both ways of saving end in send, which lets one request run at a time and turns its outcome into
 * flags and messages. An objection is remembered in assessmentModalError and makes the next save
 * of a new request a forced one. The fee note needs the assessments to be loaded before one is
 * chosen.
 */
import type { HttpFailure } from '../../clientservices/core/httpReply.ts'
import type { PractitionerClient } from '../../clientservices/practitioners/client.ts'
import {
  ClientAssessmentsService,
  type ClientAssessmentDefinition,
} from '../../clientservices/practitioners/clientAssessmentsService.ts'
import { roundUpToNearestFiveMinutes } from '../../clientservices/practitioners/series.ts'
import { Controller } from '../../foundation/controller.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { zoneAbbreviation } from '../../helpers/dates.ts'
import { keyOrText, t } from '../../texts.ts'

/**
 * Adds the event to the app's event map; undefined, as it carries no data.
 */
declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:assessmentsUpdated': undefined
  }
}

/** The screen that shows the form. */
export interface AssessmentRequestHost {
  /** Opens `EditAssessmentRequestModal`. */
  openEditAssessmentRequestModal(): void
  closeEditAssessmentRequestModal(): Promise<unknown>
  loadAssessmentRequests(): unknown
}

export interface EditedAssessmentRequest {
  id?: number
  assessmentId: number
  requestDate: Date | number
  /** 0 or empty: once. */
  intervalDays: number | null
  set?: boolean
  tz?: string
}

/** Asks a client to answer a questionnaire, once or again and again. */
export class AssessmentRequestCtrl extends Controller {
  private readonly service = service(ClientAssessmentsService)
  private readonly host: AssessmentRequestHost

  assessments: (ClientAssessmentDefinition & { longName: string })[] = []
  loadingAssessments = false
  editAssessmentRequest?: EditedAssessmentRequest
  client?: PractitionerClient
  minDate = new Date()
  /**
   * Keeps editAssessment out, and stays true until the host has finished closing.
   */
  isOpen = false
  submittingAssessmentRequest = false
  /** It costs something. */
  assessmentModalInfo = false
  assessmentModalInfoMsg = ''
  /** The server has objected, and the practitioner has read why. */
  assessmentModalError = false
  assessmentModalErrorMsg = ''
  showAssessmentConfirmation = false
  confirmationAssessmentName = ''

  constructor(host: AssessmentRequestHost) {
    super()
    this.host = host
    // Follows the id itself, so opening the form with another assessment updates the fee note just
    // as choosing one does.
    this.watch(
      () => this.editAssessmentRequest?.assessmentId,
      (id) => this.tellFee(id),
    )
  }

  async loadAssessments() {
    this.loadingAssessments = true
    // A failed load is swallowed and leaves the earlier list in place.
    const found = await this.service.getAssessments().catch(() => undefined)
    this.loadingAssessments = false
    if (!found) return
    this.assessments = found.data.map((assessment) => {
      return { ...assessment, longName: `${keyOrText(assessment.name)} (${assessment.shortName})` }
    })
  }

  newAssessmentRequest(client: PractitionerClient) {
    this.client = client
    // Leaves five minutes of slack: for a form opened at 10:02 the minimum is 9:57.
    this.minDate = new Date(Date.now() - 5 * 60_000)
    const requestDate = roundUpToNearestFiveMinutes(Date.now())
    this.open({ assessmentId: 1, requestDate, intervalDays: 7, set: false })
  }

  /** Changes one of the client's. */
  editAssessment(assessmentRequest: EditedAssessmentRequest, client: PractitionerClient) {
    // A second call would replace what is being edited in the open form.
    if (this.isOpen) return
    this.client = client
    this.open({ ...assessmentRequest })
  }

  /** Sent again after an objection, it is forced. */
  saveAssessmentRequest() {
    // Read before send runs, because send sets the flag anew from the outcome.
    const force = this.assessmentModalError
    return this.send(
      (accountId, { assessmentId }, times) =>
        this.service.requestAssessment(accountId, assessmentId, times, force),
      () => {
        broadcast('event:assessmentsUpdated')
        broadcast('event:reloadActiveStatusClients')
      },
    )
  }

  updateAssessmentRequest() {
    return this.send(
      (accountId, { id, assessmentId }, times) =>
        this.service.editAssessmentRequest(accountId, assessmentId, id!, times),
      () => this.host.loadAssessmentRequests(),
    )
  }

  async closeEditAssessmentRequestModal() {
    // Goes first, so the confirmation is gone while the host is still closing.
    this.showAssessmentConfirmation = false
    await this.host.closeEditAssessmentRequestModal()
    this.isOpen = false
  }

  private open(request: EditedAssessmentRequest) {
    // A new object for each opening: edits leave the caller's request alone, and send can tell by
    // identity whether the form still holds what it sent.
    this.editAssessmentRequest = { ...request, tz: zoneAbbreviation() }
    // Without this, an objection to the previous request would force the next one unasked.
    this.assessmentModalError = this.showAssessmentConfirmation = false
    this.assessmentModalErrorMsg = ''
    this.isOpen = true
    this.host.openEditAssessmentRequestModal()
  }

  private async send(
    request: (accountId: number, edited: EditedAssessmentRequest, times: Times) => Promise<unknown>,
    succeed: () => void,
  ) {
    const { editAssessmentRequest: edited, client } = this
    // A double click ends here: the second call resolves without sending anything.
    if (this.submittingAssessmentRequest || !edited || !client) return
    this.submittingAssessmentRequest = true
    const intervalDays = edited.intervalDays
    // An interval of 7 repeats; 0, null and an empty text all become 0 and do not.
    const times = { requestDate: edited.requestDate, repeating: Number(intervalDays) > 0, intervalDays }
    try {
      await request(client.account.id, edited, times)
      const assessment = this.assessments.find(({ id }) => id === edited.assessmentId)
      this.confirmationAssessmentName = assessment?.longName ?? ''
      this.assessmentModalError = false
      this.assessmentModalErrorMsg = ''
      // Meanwhile the form may have been opened for another one.
      this.showAssessmentConfirmation = edited === this.editAssessmentRequest
      // Runs even if the form holds another request by now, since the server has accepted this
      // one.
      succeed()
    } catch (error) {
      // A 409 sets the flag below, so saving a new request again forces it. A 503, or an error
      // without a status, clears it.
      const { status, data } = error as HttpFailure
      // After a lost network nobody has read an objection yet.
      this.assessmentModalError = !!status && status < 500
      this.assessmentModalErrorMsg = data?.message ?? t('GENERIC_ERROR')
    } finally {
      // Released after a failure too, or the form could not be sent again.
      this.submittingAssessmentRequest = false
    }
  }

  private tellFee(id?: number) {
    const chosen = this.assessments.find((assessment) => assessment.id === id)
    // An unknown id, or a list that is not loaded yet, leaves the previous note as it is.
    if (!chosen) return
    // The flag decides whether there is a fee; the message is written even when feeCode is null.
    this.assessmentModalInfo = chosen.feeCode !== null
    this.assessmentModalInfoMsg = `Note: The requested assessment will be billed to your account for ${chosen.price}`
  }
}

/**
 * Taken from the service's own method, so the two cannot drift apart.
 */
type Times = Parameters<ClientAssessmentsService['requestAssessment']>[2]
