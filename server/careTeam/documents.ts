import type { FastifyInstance } from 'fastify'
import { open } from '../account/sessions.ts'
import { row, rows, run } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import { checkSignature, signedAddress } from '../ground/signedAddress.ts'
import type { Subsystem } from '../subsystem.ts'
import { firstDocuments } from './firstDocuments.ts'
import { pdfOf } from './pdf.ts'

/** Whoever finds the address later, in the history of a browser, opens nothing. */
const MINUTES_TO_OPEN = 5

interface KeptDocument {
  id: number
  documentType: string
  uploadedAt: number
  viewedAt?: number
  title: string
  /** Its paragraphs, each on a line. */
  content: string
}

/** What the care team has written down for members, as files to open and to print. */
export const documents: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS documents (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      documentType TEXT NOT NULL,
      uploadedAt INTEGER NOT NULL,
      viewedAt INTEGER,
      title TEXT NOT NULL,
      content TEXT NOT NULL
    );
  `,
  context: ({ id }) => ({ userNotification: { newDocuments: documentsOf(id, true).length > 0 } }),
  firstData: ({ member }) => firstDocuments.forEach((document) => addDocument(member, document)),
  routes(app: FastifyInstance) {
    app.get('/account/documents', ({ member, query }) =>
      documentsOf(member.id, (query as { new?: string }).new === 'true'),
    )
    app.get('/account/documents/:id', (request) => {
      const id = pathNumber(request, 'id')
      const { changes } = run`UPDATE documents SET viewedAt = coalesce(viewedAt, ${Date.now()})
        WHERE id = ${id} AND memberId = ${request.member.id}`
      if (!changes) throw new Refusal(404)
      return { url: signedAddress(`/documents/${id}`, 'GET', MINUTES_TO_OPEN) }
    })
    app.get('/documents/:id', open, (request, reply) => {
      checkSignature(request)
      const found = row<KeptDocument>`SELECT * FROM documents WHERE id = ${pathNumber(request, 'id')}`
      if (!found) throw new Refusal(404)
      return reply
        .type('application/pdf')
        .header('Cache-Control', 'no-store')
        .send(pdfOf(found.title, found.content.split('\n')))
    })
  },
}

export interface NewDocument {
  /** A text key, or the words themselves. */
  documentType: string
  daysAgo: number
  isViewed?: boolean
  title: string
  paragraphs: string[]
}

export function addDocument(memberId: number, given: NewDocument) {
  const uploadedAt = Date.now() - given.daysAgo * DAY
  run`INSERT INTO documents (memberId, documentType, uploadedAt, viewedAt, title, content)
    VALUES (${memberId}, ${given.documentType}, ${uploadedAt}, ${given.isViewed ? uploadedAt : null},
      ${given.title}, ${given.paragraphs.join('\n')})`
}

/** The latest first. */
function documentsOf(memberId: number, onlyNew: boolean) {
  const found = rows<KeptDocument>`SELECT id, documentType, uploadedAt, viewedAt FROM documents
    WHERE memberId = ${memberId} ORDER BY uploadedAt DESC, id DESC`
  return found
    .filter(({ viewedAt }) => !onlyNew || !viewedAt)
    .map((document) => ({ ...document, viewedAt: document.viewedAt ?? null }))
}
