import type { Assessment, AssessmentAnswer, AssessmentQuestion, Choice } from './assessments.ts'

/** In the order in which they are asked. A question's index is its place among them, whatever its part. */
export function getAllQuestions(assessment?: Assessment) {
  return assessment?.parts.flatMap(({ questions }) => questions) ?? []
}

/** 0 is an answer. */
export function isAnswered(answer?: Choice) {
  return (answer?.choiceId ?? answer?.answerText ?? undefined) !== undefined
}

export function answerTo(
  { id }: Pick<AssessmentQuestion, 'id'>,
  answers?: readonly AssessmentAnswer[] | null,
) {
  return answers?.find(({ questionId }) => questionId === id)
}

/** Where the member goes on: the first question without an answer; -1 when there is none. */
export function getQuestionIndex(assessment: Assessment, answers?: readonly AssessmentAnswer[] | null) {
  return getAllQuestions(assessment).findIndex((question) => !isAnswered(answerTo(question, answers)))
}

export function isWhole(assessment: Assessment, answers: readonly AssessmentAnswer[]) {
  return getQuestionIndex(assessment, answers) < 0
}

/** A list of its own. Entries keep their places, and what else they hold. */
export function withAnswer(
  answers: readonly AssessmentAnswer[],
  questionId: number,
  { choiceId, answerText }: Choice,
): AssessmentAnswer[] {
  const given = { choiceId, answerText }
  if (!answerTo({ id: questionId }, answers)) return [...answers, { ...given, questionId }]
  return answers.map((answer) => (answer.questionId === questionId ? { ...answer, ...given } : answer))
}

export function isSameAnswer(one: Choice | undefined, other: Choice) {
  return !!one && one.choiceId === other.choiceId && one.answerText === other.answerText
}

/** The part that a question belongs to. */
export function partIndexOf(assessment: Assessment, questionIndex: number) {
  const { id } = getAllQuestions(assessment)[questionIndex] ?? {}
  return assessment.parts.findIndex(({ questions }) => questions.some((question) => question.id === id))
}

export function getIndexOfFirstQuestionOfPart(assessment: Assessment, partIndex: number) {
  return getAllQuestions({ ...assessment, parts: assessment.parts.slice(0, partIndex) }).length
}

export function isFirstQuestionOfPart(assessment: Assessment, partIndex: number, questionIndex: number) {
  const first = assessment.parts[partIndex]?.questions[0]
  return !!first && first.id === getAllQuestions(assessment)[questionIndex]?.id
}

export function partHasDescription(assessment: Assessment, partIndex: number) {
  return !!assessment.parts[partIndex]?.description
}

/** For the help: a part without one has that of the first. */
export function getPartDescription(assessment: Assessment, partIndex: number) {
  return assessment.parts[partIndex]?.description || assessment.parts[0]?.description || ''
}
