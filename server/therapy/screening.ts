/*
 * Serves the questions asked before a therapist is introduced, and records the answers. Both
 * routes rest on situations: it gives the keys and labels that are shown, and an answer is
 * accepted only if it is one of those keys. Each accepted post adds a row, so earlier answers of a
 * member remain.
 */
import type { FastifyInstance } from 'fastify'
import { memberText } from '../account/memberTexts.ts'
import { run } from '../ground/database.ts'
import { field } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

/**
 * Each key is also the end of a text's name, as in THERAPY_QUESTION_PSYCHOSIS, so a new one needs
 * its text too.
 */
const situations = ['SUICIDE', 'VIOLENCE', 'PSYCHOSIS', 'EATING_OR_SUBSTANCES', 'NONE_OF_THE_ABOVE'] as const

/** What a member is asked before an introduction to a therapist: some situations need other help. */
export const screening: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS screenings (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      isCoaching INTEGER NOT NULL,
      answers TEXT NOT NULL,
      answeredAt INTEGER NOT NULL
    );
  `,
  routes(app: FastifyInstance) {
    app.get('/account/therapy-questions', async ({ member }) =>
      situations.map((situation) => ({
        therapyQuestionKey: situation,
        therapyQuestionLabel: memberText(member.id, `THERAPY_QUESTION_${situation}`),
      })),
    )
    app.post('/account/therapy-questions', async (request) => {
      const answers = field(request, 'answers')
      const isCoaching = field(request, 'isCoaching')
      // An empty list counts as unanswered; a member to whom nothing applies has to send
      // NONE_OF_THE_ABOVE.
      const isAnswered = Array.isArray(answers) && answers.length > 0
      if (!isAnswered || typeof isCoaching !== 'boolean') throw new Refusal(400)
      // One unknown key refuses the whole request, so no partial set of answers is stored.
      if (!answers.every((answer) => situations.includes(answer))) throw new Refusal(400)
      run`INSERT INTO screenings (memberId, isCoaching, answers, answeredAt)
        VALUES (${request.member.id}, ${isCoaching}, ${JSON.stringify(answers)}, ${Date.now()})`
    })
  },
}
