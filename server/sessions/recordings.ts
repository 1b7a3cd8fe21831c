import type { FastifyInstance } from 'fastify'
import type {
  Reaction,
  SessionInteraction,
  SessionRecording,
} from '../../www/js/clientservices/sessions/recordings.ts'
import { memberById } from '../account/members.ts'
import { practitionerOf } from '../account/practitioners.ts'
import { open } from '../account/sessions.ts'
import { castId } from '../cast/cast.ts'
import { addressOf } from '../ground/addresses.ts'
import { pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import { sendFile } from '../ground/sendFile.ts'
import type { Subsystem } from '../subsystem.ts'

interface Talk {
  film: string
  coach: string
  /** The days of the journey that it belongs to. */
  days: number[]
  /** What the coach had pinned, from one second of the film to another. */
  pins: [from: number, to: number, text: string][]
  /** The second at which the others begin to react, and how. */
  reactions: [second: number, ...Reaction[]][]
}

/** `media/film.mjs` tells when which slide begins. */
const talks: Talk[] = [
  {
    film: 'a-busy-mind-means-well',
    coach: 'Noa',
    days: [501],
    pins: [
      [32, 46, 'Give your worry one word. Write it to me if you like.'],
      [67, 75, 'What is your word today?'],
    ],
    reactions: [
      [4, 'HAPPY', 'HEART', 'UP', 'HAPPY'],
      [14, 'HEART', 'HEART'],
      [21, 'HAPPY', 'UP'],
      [29, 'UP', 'UP', 'SAD', 'HEART'],
      [41, 'UP', 'HEART', 'UP'],
      [55, 'HEART', 'HAPPY'],
      [63, 'HEART', 'HEART', 'UP', 'HAPPY', 'HEART', 'HEART'],
    ],
  },
  {
    film: 'bring-the-ball-back',
    coach: 'Marcus',
    days: [503],
    pins: [
      [17, 27, 'Find three blue things.'],
      [56, 68, 'One place for tomorrow: which one is it?'],
    ],
    reactions: [
      [5, 'HAPPY', 'UP', 'HAPPY'],
      [23, 'UP', 'UP', 'UP'],
      [31, 'HAPPY', 'SAD', 'HAPPY'],
      [46, 'HEART', 'UP', 'HEART'],
      [60, 'UP', 'HEART', 'HAPPY', 'HEART', 'UP'],
    ],
  },
  {
    film: 'three-sounds-at-night',
    coach: 'Yuki',
    days: [503],
    pins: [[14, 36, 'Which sound is far away from you?']],
    reactions: [
      [4, 'HEART', 'HAPPY'],
      [20, 'UP'],
      [33, 'HAPPY', 'HEART'],
      [45, 'HEART', 'HEART', 'UP', 'HEART'],
    ],
  },
]

/** Group sessions that were recorded, by the day of a journey. */
export const recordings: Subsystem = {
  routes(app: FastifyInstance) {
    app.get('/paths/modules/published', () => [...new Set(talks.flatMap(({ days }) => days))])
    app.get('/paths/modules/:id/recordings', (request) => {
      const day = pathNumber(request, 'id')
      return talks.filter(({ days }) => days.includes(day)).map(recordingOf)
    })
    // Players fetch films without a session.
    app.get<{ Params: { film: string } }>('/paths/modules/films/:film', open, (request, reply) => {
      const talk = talks.find(({ film }) => `${film}.mp4` === request.params.film)
      if (!talk) throw new Refusal(404)
      return sendFile(request, reply, new URL(`media/${talk.film}.mp4`, import.meta.url))
    })
  },
}

function recordingOf(talk: Talk): SessionRecording {
  const coach = practitionerOf(memberById(castId(talk.coach)!)!)!
  return {
    id: talks.indexOf(talk) + 1,
    coachFirstName: coach.firstName,
    coachLastName: coach.lastName,
    ...(coach.photoUrl && { coachPhotoUrl: coach.photoUrl }),
    archiveUrl: addressOf(`/paths/modules/films/${talk.film}.mp4`),
    startTime: 0,
    interactions: interactionsIn(talk),
  }
}

/** In the order in which they happened. */
function interactionsIn({ pins, reactions }: Talk): SessionInteraction[] {
  const all: Omit<SessionInteraction, 'id'>[] = [
    ...pins.flatMap(([from, to, content]) => [
      { type: 'MESSAGE_PINNED' as const, position: from * 1000, content },
      { type: 'MESSAGE_UNPINNED' as const, position: to * 1000 },
    ]),
    ...reactions.flatMap(([second, ...contents]) =>
      contents.map((content, index) => {
        const position = second * 1000 + 230 + index * 610
        return { type: 'EMOJI' as const, position, content }
      }),
    ),
  ]
  return all.sort((a, b) => a.position - b.position).map((entry, index) => ({ id: index + 1, ...entry }))
}
