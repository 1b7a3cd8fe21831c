import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import type { MadeMember } from '../../../../server/testing/newMember.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { on } from '../../foundation/events.ts'
import { createModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import type { HipaaOutcome, HipaaQuestion } from '../../clientservices/careTeam/hipaaAuthorizations.ts'
import { AuthorizeHipaaCtrl } from './authorizeHipaaCtrl.ts'

const server = await startTestServer()
afterAll(() => server.close())

let member: MadeMember
let session: string
beforeEach(async () => {
  member = await server.newMember({ invitedBy: 'Marcus', careTeam: ['Ines'], messagesFromCoach: 0 })
  session = member.session
  await openApp(server, member)
})

const careTeam = async () => {
  const { connectionContext } = await server.contextOf(session)
  return (connectionContext.practitioners as { firstName: string }[]).map(({ firstName }) => firstName)
}

function question(type: string) {
  const { authorizations = [] } = service(CareTeamService).getConnectionContext()
  const authorization = authorizations.find(({ authorizationType }) => authorizationType === type)!
  const onFailure = vi.fn()
  const instance = createModalInstance<HipaaQuestion, HipaaOutcome>({ authorization, onFailure }, () => {})
  return { modal: new AuthorizeHipaaCtrl(instance), result: instance.result, onFailure, instance }
}

it('connects by consent alone, and puts it off without a name', async () => {
  const putOff = question('CONSENT_ONLY')
  await putOff.modal.deny()
  await expect(putOff.result).rejects.toBeUndefined()

  const { modal, result } = question('CONSENT_ONLY')
  modal.fullName = 'R'
  await modal.authorize()
  expect(modal.nameError).toBe(true)
  expect(await careTeam()).toEqual(['Noa', 'Ines'])
  modal.fullName = 'Robin Meadows'
  await modal.authorize()
  expect(await result).toEqual({ status: 'authorized' })
  expect(await careTeam()).toEqual(['Noa', 'Ines', 'Marcus'])
})

it('refuses a full authorization only after a question, and closes when it is gone', async () => {
  const confirm = vi.spyOn(service(OverlayService), 'confirmDeletion').mockResolvedValueOnce(false)
  const { modal, result } = question('TREATMENT')
  modal.fullName = 'Robin Meadows'
  await modal.deny()
  expect(await careTeam()).toEqual(['Noa', 'Ines'])
  confirm.mockResolvedValue(true)
  await modal.deny()
  expect(await result).toEqual({ status: 'denied' })
  expect(await careTeam()).toEqual(['Noa'])

  const late = question('TREATMENT')
  late.modal.fullName = 'Robin Meadows'
  await late.modal.authorize()
  await expect(late.result).rejects.toBeUndefined()
  expect(late.onFailure).toHaveBeenCalledOnce()
})

it('signs the member out after a full authorization, also when they have left its window and its reply got lost', async () => {
  const alert = vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue(undefined as never)
  const signedOut = vi.fn()
  on('event:loginRequired', signedOut)
  const { modal, instance } = question('TREATMENT')
  modal.fullName = 'Robin Meadows'
  await server.nextReply('/account/authorizeHIPAA', member, { lost: 'reply' })
  const authorized = modal.authorize()
  instance.dismiss()
  await authorized
  await vi.waitFor(() => expect(signedOut).toHaveBeenCalledExactlyOnceWith({ sparesUnsent: true }))
  expect(alert).toHaveBeenCalledOnce()
})
