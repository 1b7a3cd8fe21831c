import { knownId, run, together } from '../ground/database.ts'
import type { Subsystem } from '../subsystem.ts'

/** What members say to a post of a community. */
export const comments: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS postComments (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      postId INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE,
      creatorId INTEGER NOT NULL,
      title TEXT NOT NULL,
      createdAt INTEGER NOT NULL,
      isArchived INTEGER NOT NULL DEFAULT 0,
      localId TEXT
    );
    CREATE INDEX IF NOT EXISTS commentsByPost ON postComments (postId, createdAt);
    CREATE TABLE IF NOT EXISTS commentVotes (
      commentId INTEGER NOT NULL REFERENCES postComments ON DELETE CASCADE,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      recordedAt INTEGER NOT NULL,
      PRIMARY KEY (commentId, memberId)
    );
  `,
}

export interface NewComment {
  postId: number
  creatorId: number
  title: string
  localId?: string | null
  createdAt?: number
}

/** Answers the id. A comment that is known by its local id is not kept twice. */
export function keepComment({ postId, creatorId, title, localId, createdAt = Date.now() }: NewComment) {
  const known = knownId('postComments', { creatorId }, localId)
  if (known) return known
  return together(() => {
    const { id } = run`INSERT INTO postComments (postId, creatorId, title, createdAt, localId)
      VALUES (${postId}, ${creatorId}, ${title}, ${createdAt}, ${localId})`
    // Whoever writes one likes it.
    run`INSERT INTO commentVotes VALUES (${id}, ${creatorId}, ${createdAt})`
    return id
  })
}
