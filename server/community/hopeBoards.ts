import type { GroupPost, GroupPostData } from '../../www/js/clientservices/community/groups.ts'
import { row, run } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'

/** Every member's private group. Communities, which all share, have lower ids. */
export const hopeBoardTables = `
  CREATE TABLE IF NOT EXISTS hopeBoards (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    memberId INTEGER NOT NULL UNIQUE REFERENCES members ON DELETE CASCADE
  );
  INSERT INTO sqlite_sequence (name, seq)
    SELECT 'hopeBoards', 1000 WHERE NOT EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = 'hopeBoards');
  CREATE TABLE IF NOT EXISTS hopePosts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    groupId INTEGER NOT NULL REFERENCES hopeBoards ON DELETE CASCADE,
    title TEXT NOT NULL,
    postData TEXT NOT NULL,
    createdAt INTEGER NOT NULL
  );
  CREATE TABLE IF NOT EXISTS hopePostIds (
    groupId INTEGER NOT NULL REFERENCES hopeBoards ON DELETE CASCADE,
    localId TEXT NOT NULL,
    postId INTEGER NOT NULL REFERENCES hopePosts ON DELETE CASCADE,
    PRIMARY KEY (groupId, localId)
  );
`

export function addHopeBoard(memberId: number) {
  run`INSERT INTO hopeBoards (memberId) VALUES (${memberId})`
}

export function hopeBoardOf(memberId: number) {
  return row<{ id: number }>`SELECT id FROM hopeBoards WHERE memberId = ${memberId}`?.id
}

interface NewPost {
  groupId: number
  title: string
  postData: GroupPostData[]
  /** By which a post is known again that comes twice. */
  localId?: string | null
}

/** Only the member writes there. */
export function postToHopeBoard(
  { id: creatorId, publicName }: { id: number; publicName?: string | null },
  { groupId, title, postData, localId }: NewPost,
): GroupPost {
  if (groupId !== hopeBoardOf(creatorId)) throw new Refusal(404)
  const createdAt = Date.now()
  const known = row<{
    id: number
  }>`SELECT postId AS id FROM hopePostIds WHERE groupId = ${groupId} AND localId = ${localId}`
  const id =
    known?.id ??
    run`INSERT INTO hopePosts (groupId, title, postData, createdAt)
      VALUES (${groupId}, ${title}, ${JSON.stringify(postData)}, ${createdAt})`.id
  if (!known && localId)
    run`INSERT INTO hopePostIds (groupId, localId, postId) VALUES (${groupId}, ${localId}, ${id})`
  const counts = { ups: 0, score: 0, comments: 0 }
  return { id, groupId, title, creatorId, creatorNickname: publicName, createdAt, ...counts }
}
