import { expect, it } from 'vitest'
import { service } from '../foundation/reactive.ts'
import { AccountService } from './accountService.ts'

it('starts', () => {
  expect(service(AccountService).isLoggedIn()).toBe(false)
})
