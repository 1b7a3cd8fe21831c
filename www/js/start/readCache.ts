import { AccountService } from '../clientservices/account/accountService.ts'
import { StorageService } from '../clientservices/core/storageService.ts'
import { TokenService } from '../clientservices/core/tokenService.ts'
import { reportWithoutContent } from '../foundation/errors.ts'
import { service } from '../foundation/reactive.ts'
import { dropOldForms } from './dropOldForms.ts'
import { startServices } from './startServices.ts'

/** What the last run knew of the member. A service that fails over its records keeps nobody from theirs. */
export async function readCache() {
  await dropOldForms().catch((error: unknown) => reportWithoutContent(error, 'Old records cannot be dropped'))
  service(StorageService).letRead()
  await Promise.all([
    service(TokenService).initFromLocalStorage(),
    service(AccountService)
      .initFromLocalStorage()
      .catch((error: unknown) => reportWithoutContent(error, 'The account cannot be read')),
    ...startServices().map(({ whenRead }) => whenRead),
  ])
}
