import { StorageService } from '../clientservices/core/storageService.ts'
import { TokenService } from '../clientservices/core/tokenService.ts'
import { startServices } from '../clientservices/memberSession/startServices.ts'
import { reportWithoutContent } from '../foundation/errors.ts'
import { service } from '../foundation/reactive.ts'
import { dropOldForms } from './dropOldForms.ts'

/** What the last run knew of the member. A service that fails over its records keeps nobody from theirs. */
export async function readCache() {
  await dropOldForms().catch((error: unknown) => reportWithoutContent(error, 'Old records cannot be dropped'))
  service(StorageService).letRead()
  await Promise.all([
    service(TokenService).initFromLocalStorage(),
    ...startServices().map(({ whenRead }) => whenRead),
  ])
}
