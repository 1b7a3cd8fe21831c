import { expect, it } from 'vitest'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { JournalComponentCtrl } from './journalComponentCtrl.ts'

it('keeps what is written when the app ends, until it is saved', async () => {
  const restart = async () => {
    await service(Drafts).store()
    await startApp()
    await signIn()
    return new JournalComponentCtrl()
  }
  newPhone()
  await startApp()
  await signIn()
  new JournalComponentCtrl().entry = 'The rent, and what Sam said'
  const journal = await restart()
  expect(journal.entry).toBe('The rent, and what Sam said')
  journal.save()
  expect((await restart()).entry).toBe('')
})
