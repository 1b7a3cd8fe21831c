import type { FastifyInstance, FastifyRequest } from 'fastify'
import { checkedAddress } from '../account/email.ts'
import { field, optionalText, text } from '../ground/input.ts'
import { limit } from '../ground/limit.ts'
import { deliver } from '../ground/outbox.ts'
import { Refusal } from '../ground/refusal.ts'
import { MOOD } from '../habits/catalogue.ts'
import { entriesSince } from '../habits/entries.ts'
import type { Subsystem } from '../subsystem.ts'

const reports = limit(10, 60)

/** The moods of a week, by e-mail to the member or to somebody they chose. */
export const progressReport: Subsystem = {
  routes(app: FastifyInstance) {
    app.post('/activity/sendReportToSelf', async (request) => {
      send(request, request.member.email, optionalText(request, 'userName') ?? request.member.name)
    })
    app.post('/activity/sendReportToOther', async (request) => {
      text(request, 'name')
      send(request, checkedAddress(text(request, 'email', 254)), text(request, 'userName'))
    })
  },
}

function send(request: FastifyRequest, address: string, name: string) {
  const week = field(request, 'week')
  if (week !== 'current' && week !== 'last') throw new Refusal(400)
  const key = String(request.member.id)
  if (reports.isReached(key)) throw new Refusal(403, 'ERROR_TOO_MANY_TRIES')
  reports.count(key)

  const start = new Date()
  start.setHours(0, 0, 0, 0)
  start.setDate(start.getDate() - ((start.getDay() + 6) % 7) - (week === 'last' ? 7 : 0))
  const end = new Date(start)
  end.setDate(end.getDate() + 7)
  const moods = entriesSince(request.member.id, start.getTime())
    .filter((entry) => entry.habitId === MOOD && entry.experiencedAt < end.getTime())
    .map((entry) => `${entry.experiencedAtStr.slice(0, 10)} ${entry.valueString}`)
    .reverse()
  deliver(address, `The week of ${name}: ${moods.join(', ') || 'no moods were recorded'}`)
}
