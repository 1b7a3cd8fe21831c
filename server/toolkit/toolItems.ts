import type { FastifyInstance, FastifyRequest } from 'fastify'
import { knownId, row, rows, run, together } from '../ground/database.ts'
import { field, optionalNumber, optionalText, pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

/** What members have made with the tools that keep one record each: reminders, routines, supporters. */
export const keptToolItems: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS toolItems (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      address TEXT NOT NULL,
      localId TEXT,
      content TEXT NOT NULL
    );
  `,
}

interface Definition<Content, Item> {
  /** Of the list, such as `/account/calming/reminders`. */
  address: string
  /** What is kept of what the app sends: what the member has chosen. Refuses what is not right. */
  read(request: FastifyRequest): Content
  /** With everything around it, in the member's language. */
  show(content: Content & { id: number }, memberId: number): Item
}

/** The items of one tool, and the routes by which members change them. */
export function toolItems<Content extends object, Item>({ address, read, show }: Definition<Content, Item>) {
  const asItem = (memberId: number, kept: { id: number; content: string }) =>
    show({ ...(JSON.parse(kept.content) as Content), id: kept.id }, memberId)
  const of = (memberId: number) =>
    rows<{ id: number; content: string }>`SELECT id, content FROM toolItems
      WHERE memberId = ${memberId} AND address = ${address} ORDER BY id`.map((kept) => asItem(memberId, kept))

  function change(memberId: number, id: number, content: object) {
    const kept = row<{ content: string }>`SELECT content FROM toolItems
      WHERE id = ${id} AND memberId = ${memberId} AND address = ${address}`
    if (!kept) throw new Refusal(404)
    const changed = JSON.stringify({ ...(JSON.parse(kept.content) as Content), ...content })
    run`UPDATE toolItems SET content = ${changed} WHERE id = ${id}`
    return asItem(memberId, { id, content: changed })
  }

  function routes(app: FastifyInstance) {
    app.get(address, ({ member }) => of(member.id))
    app.post(address, (request) => {
      const { id: memberId } = request.member
      const content = read(request)
      const localId = optionalText(request, 'localId', 50)
      const known = knownId('toolItems', { memberId }, localId)
      if (known) return change(memberId, known, content)
      const text = JSON.stringify(content)
      const { id } = run`INSERT INTO toolItems (memberId, address, localId, content)
        VALUES (${memberId}, ${address}, ${localId}, ${text})`
      return asItem(memberId, { id, content: text })
    })
    app.put(`${address}/:id`, (request) =>
      change(request.member.id, pathNumber(request, 'id'), read(request)),
    )
    app.delete(`${address}/:id`, async (request) => {
      const { changes } = run`DELETE FROM toolItems WHERE id = ${pathNumber(request, 'id')}
        AND memberId = ${request.member.id} AND address = ${address}`
      if (changes === 0) throw new Refusal(404)
    })
  }

  /** Reminders that were switched without a network. Only the switch counts: the rest may be newer here. */
  function offlineRoute(app: FastifyInstance) {
    app.put(`${address}/offline`, async ({ member, body }) => {
      if (!Array.isArray(body)) throw new Refusal(400)
      const switched = body.map((item: { id?: unknown; notificationId?: unknown } | null) => {
        const { id, notificationId = null } = item ?? {}
        const isOff = notificationId === null
        if (!Number.isSafeInteger(id) || !(isOff || Number.isSafeInteger(notificationId)))
          throw new Refusal(400)
        return { id: id as number, notificationId }
      })
      // One that was deleted on another phone is no obstacle for the others.
      const ids = new Set(
        rows<{
          id: number
        }>`SELECT id FROM toolItems WHERE memberId = ${member.id} AND address = ${address}`.map(
          ({ id }) => id,
        ),
      )
      together(() => {
        for (const { id, notificationId } of switched)
          if (ids.has(id)) change(member.id, id, { notificationId })
      })
    })
  }

  return { of, routes, offlineRoute }
}

/** When the phone reminds, and under which id: null while it does not. */
export function reminderIn(request: FastifyRequest) {
  const notificationTime = String(field(request, 'notificationTime'))
  if (!/^([01]\d|2[0-3]):[0-5]\d$/.test(notificationTime)) throw new Refusal(400)
  return { notificationTime, notificationId: optionalNumber(request, 'notificationId') ?? null }
}
