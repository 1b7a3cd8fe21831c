import type { DefaultProgramType, UserCarePath } from '../careTeam/programTypeConfigurationService.ts'

/** What the server is to hold for the member. */
export interface AppointmentTerms {
  practitionerId: number
  /** As the server listed it. */
  startTime: string
  /** In minutes. */
  duration: number
  /** What the practitioner needs beyond it. */
  internalDuration: number
  programTypeId: number | null
  programTypeDetailId: number | null
}

const HOUR = 60

export interface Programs {
  /** The member was connected with the practitioner before. */
  isConnected: boolean
  defaultOrgProgramType?: DefaultProgramType | undefined
  userCarePath?: UserCarePath | undefined
  /** The length that was looked for, where no program tells it. */
  appointmentDuration?: number | undefined
}

/** New members get what the organisation offers them, others what they have been given there. */
export function lengthAndProgram(programs: Programs) {
  const { isConnected, defaultOrgProgramType, userCarePath, appointmentDuration } = programs
  if (!isConnected && defaultOrgProgramType) return defaultOrgProgramType
  if (isConnected && userCarePath) {
    return {
      duration: userCarePath.duration,
      internalDuration: userCarePath.internalTime,
      programTypeId: userCarePath.programType.id,
      programTypeDetailId: userCarePath.id,
    }
  }
  const duration = appointmentDuration || HOUR
  return { duration, internalDuration: 0, programTypeId: null, programTypeDetailId: null }
}
