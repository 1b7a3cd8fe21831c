import type { Subsystem } from '../subsystem.ts'

/** Booked sessions with coaches and therapists. */
export const appointments: Subsystem = {
  context: () => ({
    appointmentContext: { appointments: [] },
  }),
}
