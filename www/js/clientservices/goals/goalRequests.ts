import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { evenIfGone } from '../core/lostReplies.ts'
import type { GoalId } from './goal.ts'
import type { GoalChange } from './goalChange.ts'

async function post<Reply>(path: string, body: unknown) {
  return (await service(AuthHttp).post<Reply>(`/goals/account/${path}`, body)).data
}

/** Answers the new number of what was added. The server knows a record that comes twice by its local id. */
export async function sendChange({ kind, record }: GoalChange, serverId: (id: GoalId) => GoalId) {
  const id = serverId(record.id!)
  const { title, createdAt, localId } = record
  switch (kind) {
    case 'addGoal':
      return Number(await post('addGoal', { title, color: record.color, createdAt, localId }))
    case 'updateGoal':
      return void (await post('updateGoal', { goalId: id, title, color: record.color }))
    case 'activateGoal':
      return void (await service(AuthHttp).put(`/goals/account/${id}/active`))
    case 'archiveGoal':
    case 'archiveSubGoal':
      return evenIfGone(post(kind, id))
    case 'achieveSubGoal': {
      const { actualDifficulty, achievedRecordedAt } = record
      const rating = { subGoalId: id, actualDifficulty, achievedRecordedAt }
      return void (await post('achieveSubGoalWithDifficulty', rating))
    }
  }
  const { day, difficulty } = record
  const plan = { goalId: serverId(record.goalId), title, day, difficulty }
  if (kind === 'addSubGoal') return Number(await post('addSubGoal', { ...plan, createdAt, localId }))
  await post('updateSubGoal', { ...plan, subGoalId: id })
}
