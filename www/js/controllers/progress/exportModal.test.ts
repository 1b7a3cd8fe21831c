/*
 * Checks how the report form keeps its words: a failed send closes the form but leaves a draft, a
 * new form starts from it, and a successful send drops it. Sending and the alert are mocked in a
 * running, signed-in app, so no report leaves.
 */
import { expect, it, vi } from 'vitest'
import { ReportService } from '../../clientservices/progress/reportService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { createModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { ExportModalCtrl } from './exportModalCtrl.ts'

it('finds the words of a report again that could not be sent, until it is sent or given up', async () => {
  newPhone()
  await startApp()
  await signIn()
  // A new controller for each opening, so what the next one knows can come from the draft alone.
  const open = () => new ExportModalCtrl(createModalInstance(undefined, () => {}))
  const send = vi
    .spyOn(service(ReportService), 'sendReportToOther')
    .mockRejectedValueOnce(new Error('No reply'))
  vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue()
  const form = open()
  Object.assign(form, { week: 'last', recipient: 'other' })
  Object.assign(form.otherData, { name: 'Dr. Woods', email: 'woods@example.org', userName: 'Sam' })
  await form.send()

  const next = open()
  expect([next.week, next.recipient, next.otherData]).toEqual(['last', 'other', form.otherData])
  send.mockResolvedValue({} as never)
  await next.send()
  expect(send).toHaveBeenCalledTimes(2)
  // The second send worked, so the form is back to its empty defaults.
  expect(open().otherData.name).toBe('')
})
