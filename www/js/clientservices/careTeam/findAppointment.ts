import { service } from '../../foundation/reactive.ts'
import { UserContextService } from '../memberSession/userContextService.ts'

/** Asks the server whether the member has it now: for `LostReplies`. */
export async function findAppointment(id: number) {
  const { appointmentContext } = await service(UserContextService).findUserContext()
  return appointmentContext?.appointments?.find((appointment) => appointment.id === id)
}
