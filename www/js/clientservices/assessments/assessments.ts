export interface AssessmentContext {
  requests: AssessmentRequest[]
}

/** One questionnaire that the member is to answer. */
export interface AssessmentRequest {
  id: number
  /** Which questionnaire; 6 is the DASS. */
  assessmentId: number
  /** 0: the system itself; else the practitioner. */
  requesterId: number
  requestNote?: string
  createdAt: number
  new?: boolean
  userAssessment?: UserAssessment
}

/** The member's answers. */
export interface UserAssessment {
  assessmentId?: number
  /** "COMPLETE", or anything else while questions are open. */
  status?: string | null
  finishedAt?: number | null
  /** Null until the first answer. */
  assessmentAnswers?: AssessmentAnswer[] | null
  scores?: AssessmentScore[]
}

export interface AssessmentAnswer {
  questionId: number
  /** The chosen option, or the number that was given. */
  choiceId: number | null
  answerText: string | null
}

export interface AssessmentScore {
  /** A text key. */
  name: string
  score: number
  maxScore: number
  description: string
}

export interface Assessment {
  id: number
  name: string
  shortName: string
  parts: AssessmentPart[]
}

export interface AssessmentPart {
  id: number
  description?: string
  instructions?: string
  questions: AssessmentQuestion[]
}

export interface AssessmentQuestion {
  id: number
  text: string
  questionType: 'MULTIPLE_CHOICE' | 'MULTI_SELECT_FREETEXT' | 'INTEGER_RANGE'
  /** Of a range: its least and its greatest number. */
  options: { id: number; label?: string; text?: string; value: number }[]
}

/** What a question is answered with. */
export type Choice = Pick<AssessmentAnswer, 'choiceId' | 'answerText'>
