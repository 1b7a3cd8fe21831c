import { run } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import type { FirstPeople } from '../subsystem.ts'
import { sendQuestionnaire } from './requests.ts'
import { DASS, PHQ9, questionnaire, RATING, SLEEP } from './questionnaires.ts'

/** How heavy each weekly check-in was, from 0 to 3 a question: four months that get lighter, with setbacks. */
const weeks = [2.1, 2.3, 1.9, 2, 1.6, 1.8, 1.9, 1.4, 1.2, 1.5, 1.1, 1.2, 0.8, 1, 0.7, 0.6]

/** Months of answers, and questionnaires that wait. */
export function addFirstQuestionnaires({ member, therapist }: FirstPeople) {
  weeks.forEach((weight, index) => {
    const daysAgo = (weeks.length - index) * 7
    addAnswered(member, DASS, 0, undefined, weight, daysAgo)
    if (index % 4 === 1) addAnswered(member, PHQ9, therapist, 'PHQ-9', weight - 0.3, daysAgo - 2)
  })
  sendQuestionnaire(member, DASS)
  sendQuestionnaire(member, RATING)
  sendQuestionnaire(member, PHQ9, { requesterId: therapist, requestNote: 'PHQ-9' })
  sendQuestionnaire(member, SLEEP, { requesterId: therapist, requestNote: 'Your nights' })
}

function addAnswered(
  memberId: number,
  assessmentId: number,
  requesterId: number,
  requestNote: string | undefined,
  weight: number,
  daysAgo: number,
) {
  const evening = new Date()
  evening.setHours(20, 10, 0, 0)
  const finishedAt = +evening - daysAgo * DAY
  const { parts } = questionnaire(assessmentId, 'en', '')!
  const answers = parts
    .flatMap(({ questions }) => questions)
    .map(({ id, options }, index) => {
      // Not all are equally heavy.
      const value = Math.min(3, Math.max(0, Math.round(weight + Math.sin(index * 5 + daysAgo) * 0.8)))
      return { questionId: id, choiceId: options[value]!.id, answerText: null }
    })
  run`INSERT INTO assessmentRequests
      (memberId, assessmentId, requesterId, requestNote, createdAt, isNew, finishedAt, answers)
    VALUES (${memberId}, ${assessmentId}, ${requesterId}, ${requestNote}, ${finishedAt - DAY}, ${false},
      ${finishedAt}, ${JSON.stringify(answers)})`
}
