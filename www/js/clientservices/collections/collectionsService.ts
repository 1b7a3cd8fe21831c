import { service } from '../../foundation/reactive.ts'
import { MemberService } from '../core/memberService.ts'
import { notAvailable } from '../core/notAvailable.ts'
import { NavigationService } from '../shell/navigationService.ts'
import type { ContentCollection, ExternalCollectionActivity } from './collections.ts'

export class CollectionsService extends MemberService {
  private readonly navigation = service(NavigationService)
  externalCollectionActivity: ExternalCollectionActivity | undefined = this.held(
    'externalCollectionActivity',
    () => undefined,
  )

  /**
   * An item of a collection has opened the tool at hand. A tool that ends then names what was done, if it
   * can, and calls `completeExternalCollectionActivity` in place of recording an activity of its own.
   */
  isExternalCollectionActivitySet() {
    return this.externalCollectionActivity !== undefined
  }

  updateExternalCollectionActivityTitle(title: string) {
    if (this.externalCollectionActivity) this.externalCollectionActivity.title = title
  }

  /** Records the waiting item as a completed activity and forgets it. */
  completeExternalCollectionActivity() {}

  /** Reads the collection, then shows it. Rejects when it cannot be had. */
  goToCollection(params: { id?: number | string }): Promise<void>
  goToCollection() {
    return notAvailable()
  }

  /** From wherever the member is to the Explore tab's collections. */
  goToCollectionsTab() {
    const state = this.navigation.getCurrentState()?.name ?? ''
    if (state === 'app.tools')
      this.navigation.navigateWithoutReload('app.explore', { activeTabId: 'collections-tab' })
    else if (!['app.explore', 'app.collection', 'app.related-collection'].includes(state))
      void this.navigation.navigate('app.explore')
  }

  /** For links to a collection that may not be shared: tells the member, and always rejects. */
  showCollectionNotAvailable(): Promise<never> {
    return notAvailable()
  }

  /** Those of the ids that the server has, in the member's language. */
  searchCollections(ids: (number | string)[]): Promise<ContentCollection[]>
  searchCollections() {
    return notAvailable()
  }
}
