import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { HttpFailure, reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { GroupSessionService } from '../../clientservices/sessions/groupSessionService.ts'
import { RecordingsService } from '../../clientservices/sessions/recordingsService.ts'
import type { SessionRecording } from '../../clientservices/sessions/recordings.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { broadcast } from '../../foundation/events.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { sessionTimes, type CoachFilter } from './sessionTimes.ts'

const FULL = 1025

/** The group sessions of a journey's day: the member takes the time that suits them. */
export class GroupSessionSignupModalCtrl extends ModalCtrl<Appointment, Appointment> {
  private readonly sessions = service(GroupSessionService)
  private readonly recordings = service(RecordingsService)
  private readonly general = service(GeneralService)
  private readonly paths = service(PathService)
  private readonly coachId = service(CareTeamService).getCoach()?.id
  private readonly pathDayId = this.modalInstance.data.pathDayId

  readonly filters: readonly CoachFilter[] = this.coachId === undefined ? [] : ['OWN_COACH', 'OTHER_COACHES']
  selectedFilter = this.filters[0]
  selectedAppointmentId?: number
  isLoading = false
  pendingClaimGroupSessionRequest = false
  sessionRecordings: SessionRecording[] = []
  private appointments: Appointment[] = []
  readonly appointmentOptionsByDay = this.derived(() =>
    sessionTimes(this.appointments, this.selectedFilter, this.coachId),
  )

  constructor(instance: ModalInstance<Appointment, Appointment>) {
    super(instance)
    if (this.pathDayId !== undefined) void this.load(this.pathDayId)
  }

  get pathDay() {
    return this.pathDayId === undefined ? undefined : this.paths.getPathDayById(this.pathDayId)
  }

  get imageUrl() {
    return this.pathDay && this.paths.getPathDayImage(this.pathDay.id)
  }

  changeFilterClicked(filter: CoachFilter) {
    this.selectedFilter = filter
    // Nobody signs up for what they do not see.
    this.selectedAppointmentId = undefined
  }

  appointmentTimeSelected(id: number) {
    this.selectedAppointmentId = id
  }

  async signUpClicked() {
    const session = this.appointments.find(({ id }) => id === this.selectedAppointmentId)
    if (!session || this.pendingClaimGroupSessionRequest) return
    this.pendingClaimGroupSessionRequest = true
    try {
      await this.sessions.claimGroupSession(session.id)
      broadcast('event:userContextRefreshRequest')
      this.general.showToast(t('SESSION_SIGN_UP_SUCCESS_TOAST'), false, 'center')
      this.modalInstance.close(session)
    } catch (error) {
      const isFull = error instanceof HttpFailure && error.data?.code === FULL
      const text = t(isFull ? 'GROUP_SESSION_CAPACITY_FULL' : 'GENERIC_ERROR')
      tellFailure(error, text, (text) => this.general.showToast(text))
    } finally {
      this.pendingClaimGroupSessionRequest = false
    }
  }

  /** Leads away from here: the member has not signed up for anything. */
  async goToGroupSessionRecordings() {
    if (!this.pathDay) return
    const { id, name, pathId } = this.pathDay
    const pathName = this.paths.getPathById(pathId)?.name
    const recordings = this.sessionRecordings
    await this.sessions.signupModal.close()
    const from = service(NavigationService).getCurrentState()?.name
    await this.recordings.navigateToRecordingsList(from, { id, name, pathId, pathName, recordings })
  }

  close() {
    this.modalInstance.dismiss()
  }

  /** Each can do without the other. */
  private async load(pathDayId: number) {
    this.isLoading = true
    const offers = this.sessions.getAvailableGroupSessions(pathDayId)
    const recordings = this.recordings.getPublishedModuleRecordings(pathDayId)
    await Promise.all([
      offers.then(
        (list) => (this.appointments = list),
        (error) => reportUnlessHttp(error, 'The group sessions of a day cannot be offered'),
      ),
      recordings.then(
        (list) => (this.sessionRecordings = list),
        (error) => reportUnlessHttp(error, 'The recordings of a day cannot be found'),
      ),
    ])
    this.isLoading = false
  }
}
