import { memberById } from '../account/members.ts'
import { rows, run } from '../ground/database.ts'
import { agreementTexts } from './agreementTexts.ts'

/** Those of one organisation that the member has not signed yet. */
export function pendingAgreements(memberId: number, organizationId: number) {
  const signed = rows<{ id: number }>`
    SELECT agreementId AS id FROM agreementSignatures WHERE memberId = ${memberId}`.map(({ id }) => id)
  return agreementTexts.filter(
    (agreement) => agreement.organizationId === organizationId && !signed.includes(agreement.id),
  )
}

export function signEverything(memberId: number, organizationId: number) {
  const { firstName, lastName, name } = memberById(memberId)!
  const signature = firstName ? `${firstName} ${lastName}` : name
  pendingAgreements(memberId, organizationId).forEach(({ id }) => keepSignature(memberId, id, signature))
}

export function keepSignature(memberId: number, agreementId: number, signature: string) {
  run`INSERT INTO agreementSignatures VALUES (${memberId}, ${agreementId}, ${signature}, ${Date.now()})
    ON CONFLICT DO NOTHING`
}
