/*
 * Collects what the app shows as news: the latest system notice, news from groups and the member's
 * unread messages. This goes out with the whole user context, and the app can ask for the
 * notification part again by itself. Marking a message as read takes it out of the next context.
 */
import type { FastifyInstance } from 'fastify'
import { groupNews } from '../community/groups.ts'
import { row, rows, run } from '../ground/database.ts'
import { pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { userContext } from '../userContext.ts'

/** What the service has to say: one notice to everybody, and messages to single members. */
export const notices: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS systemNotices (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      type TEXT NOT NULL,
      htmlHeading TEXT NOT NULL,
      htmlBody TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS accountMessages (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      message TEXT NOT NULL,
      readAt INTEGER
    );
  `,
  // Of the system notices just the one with the highest id is shown, so adding a row replaces the
  // current notice. Messages come oldest first.
  context: ({ id }) => ({
    userNotification: {
      systemNotification: row`
        SELECT id, type, htmlHeading, htmlBody FROM systemNotices ORDER BY id DESC LIMIT 1`,
      newDocuments: false,
      postNotifications: {},
      groupNotifications: groupNews(id),
      communityNotificationCount: 0,
      groupNotificationCount: 0,
    },
    userMessages: rows`
      SELECT id, message FROM accountMessages WHERE memberId = ${id} AND readAt IS NULL ORDER BY id`,
  }),
  routes(app: FastifyInstance) {
    // Goes through userContext instead of querying again, so the refreshed parts have the same
    // form as at the start.
    app.get('/account/notificationContext', ({ member }) => {
      const { userNotification, notificationContext } = userContext(member)
      return { userNotification, notificationContext }
    })
    app.put('/account/messages/:id/mark-as-read', async (request) => {
      // The member is part of the condition, so somebody else's message gives the same 404 as one
      // that does not exist. Marking a message twice succeeds and renews readAt.
      const { changes } = run`UPDATE accountMessages SET readAt = ${Date.now()}
        WHERE id = ${pathNumber(request, 'id')} AND memberId = ${request.member.id}`
      if (!changes) throw new Refusal(404)
    })
  },
}
