import type { StateParams } from '../../app.routes.ts'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { CollectionItemService } from '../../clientservices/activities/collectionItemService.ts'
import { HomeworkService } from '../../clientservices/activities/homeworkService.ts'
import type {
  CachedCollection,
  CollectionInteraction,
  ContentCollection,
} from '../../clientservices/collections/collections.ts'
import { CollectionsService } from '../../clientservices/collections/collectionsService.ts'
import { enrichItems } from '../../clientservices/collections/enrichItems.ts'
import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { CompleteModalService } from '../../clientservices/shell/completeModalService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { share } from '../../platform/share.ts'
import { t } from '../../texts.ts'

type Params = StateParams['app.collection']

/** A collection with its items. Left for one of them, it is found again as it was. */
export class CollectionCtrl extends ScreenCtrl<Params> {
  private readonly collections = service(CollectionsService)
  private readonly items = service(CollectionItemService)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  readonly isOffline = !service(Environment).isOnline()
  readonly collectionId = Number(this.state.params.id)
  /** The care team has asked for it. */
  readonly homeworkId = this.state.params.homeworkId
  collection: ContentCollection | undefined = undefined
  isLoading = false
  completeBtnDisabled = false
  /** Where the content is scrolled, and at first where it is to be. */
  scrollPosition = 0
  /** Sections and all: only such a collection is kept for the way back. */
  private isWhole = false
  /** The member is on the way back. */
  private backAction = false

  constructor(state: ScreenState<Params>) {
    super(state)
    if (this.isOffline) return
    this.onBackButton(BACK_PRIORITY.sheet, () => this.goBack())
    const left = this.collections.popCachedCollectionById(this.collectionId)
    if (left) this.restore(left)
    else void this.load()
  }

  override entered() {
    if (!this.isOffline) return
    void this.overlays.showAlert(t('COLLECTION_OFFLINE_ERROR'))
    this.navigation.goBack()
  }

  override beforeLeave() {
    const { collection, scrollPosition } = this
    const isLeftForward = !this.backAction && service(AccountService).isLoggedIn()
    if (collection && this.isWhole && isLeftForward)
      this.collections.cacheCollection({ collection, scrollPosition })
  }

  goBack() {
    if (this.homeworkId) return this.goToCareTeam()
    this.backAction = true
    this.navigation.goBack()
  }

  /** An item has been used, or has led elsewhere. Also heard when this screen has gone. */
  readonly handleInteraction = ({ itemId, title, type, isExternal }: CollectionInteraction) => {
    const { collectionId } = this
    if (isExternal) this.items.setExternalCollectionActivity({ collectionId, itemId, title, type })
    else this.items.recordCollectionActivity(collectionId, itemId, title, type)
  }

  onCollectionClicked(id: number) {
    // Also when the way back would lead there: it is a further step.
    const next = this.collections.getNextCollectionState(this.state.name)
    void this.navigation.navigate(next, { id }, { direction: 'forward' })
  }

  async onCollectionComplete() {
    this.completeBtnDisabled = true
    try {
      await service(HomeworkService).completeCollectionHomework(this.homeworkId!, this.collection?.name ?? '')
    } catch (error) {
      return void tellFailure(error, t('GENERIC_ERROR'), async (text) => {
        await this.overlays.showAlert(text)
        this.goToCareTeam()
      })
    }
    // However it is closed.
    await service(CompleteModalService)
      .open('NICELY_DONE21', t('COLLECTION_COMPLETED'), 'OK_GOT_IT_BTN')
      .catch(() => {})
    this.goToCareTeam()
  }

  shareCollection() {
    share.open(t('SHARE_COLLECTION_TEXT'), this.collection!.deepLinkUrl)
    service(AnalyticsService).eventTrack('collectionShareClick', { category: 'collection' })
  }

  /** Where the homework is listed, and marked as done. */
  private goToCareTeam() {
    this.backAction = true
    broadcast('event:userContextRefreshRequest')
    void this.navigation.navigate('app.careteam')
  }

  private restore({ collection, scrollPosition }: CachedCollection) {
    this.collection = collection
    this.isWhole = true
    // A screen reader begins at the top.
    if (!service(AccessibilityService).usingScreenReader) this.scrollPosition = scrollPosition
  }

  private async load() {
    this.isLoading = true
    try {
      await this.fetch()
    } catch (error) {
      reportUnlessHttp(error, 'A collection cannot be shown')
    }
    this.isLoading = false
    if (this.hasEnded) return
    // Whatever had been begun in another collection is given up.
    this.items.consumeExternalCollectionActivity()
    this.items.recordCollectionActivity(this.collectionId, '', this.collection?.name)
  }

  private async fetch() {
    const found = await this.collections.getCollectionDetails(this.collectionId)
    found.displayImageUrl = this.collections.getCollectionImageUrl('COLLECTION_VIEW', found)
    this.collection = found
    const { collection } = this
    const sections = await this.collections.getCollectionContent(this.collectionId)
    if (!this.homeworkId) void this.addRelated(collection)
    await enrichItems(sections.flatMap(({ items }) => items))
    collection.sections = sections
    this.isWhole = true
  }

  /** They may come later, even when the member has left: the collection then has them on the way back. */
  private async addRelated(collection: ContentCollection) {
    try {
      const related = await this.collections.getRelatedCollections(collection.id)
      for (const other of related)
        other.rowDisplayImageUrl = this.collections.getCollectionImageUrl('COLLECTION_ROW', other)
      collection.relatedCollections = related
    } catch (error) {
      reportUnlessHttp(error, 'Related collections cannot be shown')
    }
  }
}
