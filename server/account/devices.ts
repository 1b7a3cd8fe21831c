/*
 * Records push tokens and answers the small signals the app sends about itself. Tokens are tied to
 * a member and a sign-in, while pings, offline signals and error reports are also accepted from
 * somebody signed out.
 */
import type { FastifyInstance } from 'fastify'
import { run } from '../ground/database.ts'
import { bareText, text } from '../ground/input.ts'
import type { Subsystem } from '../subsystem.ts'
import { open } from './sessions.ts'

/** What phones tell about themselves. */
export const devices: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS pushPhones (
      token TEXT PRIMARY KEY,
      platform TEXT NOT NULL,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      signIn TEXT NOT NULL
    );
  `,
  routes(app: FastifyInstance) {
    // Called once per platform to make that route's handler. The token is the primary key, so when
    // another member signs in on the same phone, the row moves to them instead of being doubled.
    const savePushToken = (platform: string) => async (request: Parameters<typeof bareText>[0]) => {
      run`REPLACE INTO pushPhones (token, platform, memberId, signIn)
        VALUES (${bareText(request, 4096)}, ${platform}, ${request.member.id}, ${request.signIn})`
    }
    app.post('/account/gcmToken', savePushToken('android'))
    app.post('/account/apnsToken', savePushToken('ios'))

    app.get('/ping', open, async () => {})
    // Sent whenever the app leaves the screen, signed in or not.
    app.post('/account/setOffline', open, async () => {})
    // The name is read but not kept; void leaves the reply empty.
    app.post('/account/events', async (request) => void text(request, 'eventName'))
    app.post('/support/jserror', open, async (request) => {
      console.error(`The app reports: ${text(request, 'msg', 100_000)}`)
    })
  },
}
