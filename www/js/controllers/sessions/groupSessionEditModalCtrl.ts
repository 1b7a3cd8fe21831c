import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { GroupSessionService } from '../../clientservices/sessions/groupSessionService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { broadcast } from '../../foundation/events.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t, type TextKey } from '../../texts.ts'
import { sessionTimes } from './sessionTimes.ts'

/** A group session that the member has signed up for. */
export class GroupSessionEditModalCtrl extends ModalCtrl<Appointment> {
  private readonly general = service(GeneralService)
  private readonly paths = service(PathService)
  readonly appointment = this.modalInstance.data
  isLeaving = false

  get pathDay() {
    const { pathDayId } = this.appointment
    return pathDayId === undefined ? undefined : this.paths.getPathDayById(pathDayId)
  }

  get imageUrl() {
    return this.pathDay && this.paths.getPathDayImage(this.pathDay.id)
  }

  get coachLabel(): TextKey {
    const coachId = service(CareTeamService).getCoach()?.id
    return coachId !== undefined && coachId === this.appointment.practitioner?.id ? 'YOUR_COACH' : 'COACH'
  }

  get time() {
    return sessionTimes([this.appointment])[0]!
  }

  async showUnenrollPrompt() {
    const question = t('CONFIRM_UNENROLL_SESSION')
    const isSure = await service(OverlayService).showConfirm(question, 'GIVE_UP_PLACE', 'KEEP_PLACE')
    if (!isSure || this.isLeaving) return
    this.isLeaving = true
    try {
      await service(GroupSessionService).unenrollFromGroupSession(this.appointment.id)
      broadcast('event:userContextRefreshRequest')
      this.modalInstance.close()
      this.general.showToast(t('UNENROLL_SESSION_SUCCESS'), true, 'bottom')
    } catch (error) {
      tellFailure(error, t('UNENROLL_SESSION_ERROR'), (text) => this.general.showToast(text, false, 'bottom'))
    } finally {
      this.isLeaving = false
    }
  }

  close() {
    this.modalInstance.dismiss()
  }
}
