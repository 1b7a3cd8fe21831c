import type {
  Assessment,
  AssessmentAnswer,
  AssessmentQuestion,
} from '../../www/js/clientservices/assessments/assessments.ts'
import { Refusal } from '../ground/refusal.ts'

const LONGEST_TEXT = 1000

/** Answers that fit the questions, each at most once. Without the questionnaire they are only read. */
export function answersIn(value: unknown, assessment?: Assessment): AssessmentAnswer[] {
  if (!Array.isArray(value)) throw new Refusal(400)
  const answers = value.map((each: Partial<AssessmentAnswer> | null) => ({
    questionId: each?.questionId ?? 0,
    choiceId: each?.choiceId ?? null,
    answerText: each?.answerText ?? null,
  }))
  if (!assessment) return answers
  const questions = questionsOf(assessment)
  const fits = answers.every((answer) => {
    const question = questions.find(({ id }) => id === answer.questionId)
    return question && (!isGiven(answer) || fitsQuestion(answer, question))
  })
  const ids = new Set(answers.map(({ questionId }) => questionId))
  if (!fits || ids.size < answers.length) throw new Refusal(400)
  return answers
}

export function isComplete(answers: AssessmentAnswer[], assessment: Assessment) {
  return questionsOf(assessment).every(({ id }) =>
    answers.some((answer) => answer.questionId === id && isGiven(answer)),
  )
}

const questionsOf = (assessment: Assessment) => assessment.parts.flatMap(({ questions }) => questions)

const isGiven = ({ choiceId, answerText }: AssessmentAnswer) => choiceId !== null || answerText !== null

function fitsQuestion(
  { choiceId, answerText }: AssessmentAnswer,
  { questionType, options }: AssessmentQuestion,
) {
  if (questionType === 'MULTI_SELECT_FREETEXT')
    return typeof answerText === 'string' && answerText !== '' && answerText.length <= LONGEST_TEXT
  if (questionType === 'MULTIPLE_CHOICE') return options.some(({ id }) => id === choiceId)
  const [least, most] = [options[0]!.value, options.at(-1)!.value]
  return Number.isSafeInteger(choiceId) && choiceId! >= least && choiceId! <= most
}
