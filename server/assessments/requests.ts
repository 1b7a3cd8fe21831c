import type {
  Assessment,
  AssessmentAnswer,
  AssessmentRequest,
} from '../../www/js/clientservices/assessments/assessments.ts'
import type { Member } from '../account/members.ts'
import { memberLanguage, memberText } from '../account/memberTexts.ts'
import { row, rows, run } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { Refusal } from '../ground/refusal.ts'
import { answersIn } from './answers.ts'
import { DASS, questionnaire, scoresOf } from './questionnaires.ts'

export const requestTable = `
  CREATE TABLE IF NOT EXISTS assessmentRequests (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    assessmentId INTEGER NOT NULL,
    requesterId INTEGER NOT NULL,
    requestNote TEXT,
    createdAt INTEGER NOT NULL,
    isNew INTEGER NOT NULL,
    finishedAt INTEGER,
    answers TEXT
  );
`

export interface KeptRequest {
  id: number
  assessmentId: number
  requesterId: number
  requestNote?: string
  createdAt: number
  isNew: number
  finishedAt?: number
  answers?: string
}

/** Answers the request's id. 0 stands for the system itself. */
export function sendQuestionnaire(
  memberId: number,
  assessmentId: number,
  { requesterId = 0, requestNote }: { requesterId?: number; requestNote?: string } = {},
) {
  return run`INSERT INTO assessmentRequests (memberId, assessmentId, requesterId, requestNote, createdAt, isNew)
    VALUES (${memberId}, ${assessmentId}, ${requesterId}, ${requestNote}, ${Date.now()}, ${requesterId !== 0})`
    .id
}

/** The latest request of that kind from the system, unless it was answered more than a week ago. */
export function requestFromSystem(memberId: number, assessmentId: number) {
  return currentRequests(memberId).findLast(
    (request) => request.requesterId === 0 && request.assessmentId === assessmentId,
  )
}

/** What waits for the member, and what they have answered in the last week. */
export function currentRequests(memberId: number) {
  sendNextCheckin(memberId)
  return rows<KeptRequest>`SELECT * FROM assessmentRequests
    WHERE memberId = ${memberId} AND (finishedAt IS NULL OR finishedAt > ${Date.now() - 7 * DAY})
    ORDER BY id`.map((kept) => asSent(memberId, kept))
}

/** A week after the last one, or after the member has joined. Coaches and therapists get none. */
function sendNextCheckin(memberId: number) {
  const last = row<KeptRequest>`SELECT * FROM assessmentRequests
    WHERE memberId = ${memberId} AND assessmentId = ${DASS} AND requesterId = 0 ORDER BY id DESC`
  const joined = row<Member>`SELECT * FROM members WHERE id = ${memberId} AND roles = '[]'`
  const since = last ? last.finishedAt : joined?.createdAt
  if (since && since < Date.now() - 7 * DAY) sendQuestionnaire(memberId, DASS)
}

export function asSent(memberId: number, kept: KeptRequest): AssessmentRequest {
  const { id, assessmentId, requesterId, requestNote, createdAt, isNew, finishedAt } = kept
  const isCheckin = assessmentId === DASS && requesterId === 0
  const answers = kept.answers ? answersIn(JSON.parse(kept.answers)) : null
  const assessment = finishedAt ? definition(memberId, assessmentId) : undefined
  return {
    id,
    assessmentId,
    requesterId,
    requestNote: isCheckin ? memberText(memberId, 'CHECK_IN') : requestNote,
    createdAt,
    new: !!isNew,
    userAssessment: {
      status: finishedAt ? 'COMPLETE' : null,
      finishedAt: finishedAt ?? null,
      assessmentAnswers: answers,
      ...(assessment && answers && { scores: scoresFor(memberId, assessment, answers) }),
    },
  }
}

export function scoresFor(memberId: number, assessment: Assessment, answers: AssessmentAnswer[]) {
  return scoresOf(assessment, answers, memberLanguage(memberId), (key) => memberText(memberId, key))
}

/** In the member's language. */
export function definition(memberId: number, assessmentId: number) {
  const found = questionnaire(assessmentId, memberLanguage(memberId), memberText(memberId, 'NONE'))
  if (!found) throw new Refusal(404)
  return found
}
