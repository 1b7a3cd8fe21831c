import type { FastifyInstance, FastifyRequest } from 'fastify'
import {
  STATES,
  type AppointmentDetails,
  type LastDetails,
} from '../../www/js/clientservices/sessions/appointmentDetails.ts'
import { ownAppointment } from '../careTeam/appointments.ts'
import { row, run } from '../ground/database.ts'
import { field, number, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

/** What members tell before each session. The last one comes back to them. */
export const appointmentDetails: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS appointmentDetails (
      memberId INTEGER PRIMARY KEY REFERENCES members ON DELETE CASCADE,
      details TEXT NOT NULL
    );
  `,
  routes(app: FastifyInstance) {
    app.get('/account/appointmentdetails/', ({ member }) => {
      const last = row<{
        details: string
      }>`SELECT details FROM appointmentDetails WHERE memberId = ${member.id}`
      if (!last) return {}
      const { telemedicineServicesConsent, ...details } = JSON.parse(last.details) as AppointmentDetails
      return { ...details, privacyPolicy: telemedicineServicesConsent ?? false } satisfies LastDetails
    })
    app.post('/account/appointmentdetails', async (request) => {
      const details = detailsIn(request)
      run`INSERT INTO appointmentDetails VALUES (${request.member.id}, ${JSON.stringify(details)})
        ON CONFLICT DO UPDATE SET details = excluded.details`
    })
  },
}

function detailsIn(request: FastifyRequest): AppointmentDetails {
  const appointment = ownAppointment(request.member.id, number(request, 'appointmentId'))
  const hasConsented = field(request, 'telemedicineServicesConsent')
  const details = {
    appointmentId: appointment.id,
    address: text(request, 'address'),
    city: text(request, 'city'),
    state: text(request, 'state'),
    zipcode: text(request, 'zipcode'),
    phoneNumber: text(request, 'phoneNumber'),
    emergencyContactName: text(request, 'emergencyContactName'),
    emergencyContactPhoneNumber: text(request, 'emergencyContactPhoneNumber'),
    emergencyContactRelationship: text(request, 'emergencyContactRelationship'),
    telemedicineServicesConsent: appointment.appointmentConsent ? hasConsented === true : null,
  }
  const { state, zipcode, phoneNumber, emergencyContactPhoneNumber } = details
  const isValid =
    STATES.includes(state) &&
    /^\d{5}$/.test(zipcode) &&
    [phoneNumber, emergencyContactPhoneNumber].every((number) => /^\d{10}$/.test(number))
  // No session that needs consent starts without it.
  if (!isValid || details.telemedicineServicesConsent === false) throw new Refusal(400)
  return details
}
