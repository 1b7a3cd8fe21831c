import type { FastifyRequest } from 'fastify'
import type { GroupPostData } from '../../www/js/clientservices/community/groups.ts'
import { field, optionalNumber, optionalText, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { addHopeBoard, hopeBoardTables, postToHopeBoard } from './hopeBoards.ts'

const LONGEST_POST = 10_000

/** Communities and chat groups. */
export const groups: Subsystem = {
  tables: hopeBoardTables,
  welcome: addHopeBoard,
  context: () => ({
    userGroupsContext: { userGroups: [], pendingInvites: [] },
    notificationContext: { notifications: [] },
  }),
  routes(app) {
    app.post('/groups/post', (request) =>
      postToHopeBoard(request.member, {
        groupId: optionalNumber(request, 'groupId') ?? 0,
        title: text(request, 'title', LONGEST_POST),
        postData: postDataIn(request),
        localId: optionalText(request, 'localId', 64),
      }),
    )
  },
}

function postDataIn(request: FastifyRequest) {
  const rows = field(request, 'postData') ?? []
  const isRow = (row: Partial<GroupPostData> | null) =>
    typeof row?.name === 'string' && typeof row.value === 'string' && row.value.length <= LONGEST_POST
  if (!Array.isArray(rows) || rows.length > 20 || !rows.every(isRow)) throw new Refusal(400)
  return rows as GroupPostData[]
}
