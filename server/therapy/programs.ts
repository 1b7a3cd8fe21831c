/*
 * Tells clients how long a session lasts and which program it belongs to, with all minutes taken
 * from lengths. One route answers for somebody new and looks only at the product type; the other
 * depends on the member's care team and has an answer only for those who already see a therapist
 * of the organization. The answers are built once at load and shared by all requests, so they must
 * not be changed in a handler.
 */
import type { FastifyInstance } from 'fastify'
import type {
  DefaultProgramType,
  UserCarePath,
} from '../../www/js/clientservices/careTeam/programTypeConfigurationService.ts'
import { careTeamOf } from '../careTeam/connections.ts'
import { pathNumber } from '../ground/input.ts'
import type { Subsystem } from '../subsystem.ts'

/** In minutes: with the member, and what the practitioner needs beyond it. */
export const lengths = {
  firstTalk: { id: 11, duration: 25, internalTime: 5 },
  firstSession: { id: 21, duration: 50, internalTime: 10 },
  nextSessions: { id: 22, duration: 50, internalTime: 10 },
}

/**
 * Renames internalTime to internalDuration and id to programTypeDetailId. A first talk thus
 * becomes 25 and 5 minutes with detail 11.
 */
function forSomebodyNew(programTypeId: number, { id, duration, internalTime }: typeof lengths.firstTalk) {
  return { duration, internalDuration: internalTime, programTypeId, programTypeDetailId: id }
}

const firstTalk: DefaultProgramType = forSomebodyNew(1, lengths.firstTalk)
const firstSession: DefaultProgramType = forSomebodyNew(2, lengths.firstSession)
/**
 * Spreads its entry unchanged, so id and internalTime keep their names here, unlike in the two
 * above.
 */
const nextSessions: UserCarePath = {
  ...lengths.nextSessions,
  programType: { id: 2 },
  appointmentType: {
    displayName: {
      EN: 'Video session',
      ES: 'Sesión por vídeo',
      FR: 'Séance en vidéo',
      PT: 'Sessão por vídeo',
      pt_BR: 'Sessão por vídeo',
    },
    description: {
      EN: 'Time for what has happened since you last met.',
      ES: 'Tiempo para lo que ha pasado desde vuestro último encuentro.',
      FR: 'Du temps pour ce qui s’est passé depuis votre dernière rencontre.',
      PT: 'Tempo para o que aconteceu desde o último encontro.',
      pt_BR: 'Tempo para o que aconteceu desde o último encontro.',
    },
  },
}

/** How long sessions are: for somebody new, and for the clients of an organisation's therapists. */
export const programs: Subsystem = {
  routes(app: FastifyInstance) {
    // The organization in the path plays no part. A missing or different productType gets the
    // first session, not the first talk.
    app.get<{ Querystring: { productType?: string } }>('/organizations/:id/default-program', ({ query }) =>
      query.productType === 'COACHING' ? firstTalk : firstSession,
    )
    app.get('/organizations/:id/user-program-type', async (request) => {
      const organizationId = pathNumber(request, 'id')
      // A coach of the same organization does not make the member a client, nor does a therapist
      // of another one.
      const isClient = careTeamOf(request.member.id).some(
        (practitioner) => !practitioner.coach && practitioner.organizationId === organizationId,
      )
      return isClient ? nextSessions : undefined
    })
  },
}
