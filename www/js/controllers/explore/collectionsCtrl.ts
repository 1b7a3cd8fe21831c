import type { CollectionCategory, ContentCollection } from '../../clientservices/collections/collections.ts'
import { CollectionsService } from '../../clientservices/collections/collectionsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'

/** The collections that the content server offers today. */
export class CollectionsCtrl extends Controller {
  private readonly service = service(CollectionsService)
  private readonly navigation = service(NavigationService)
  private readonly environment = service(Environment)
  featuredCollection?: ContentCollection
  categories: CollectionCategory[] = []
  isFeaturedComing = false
  areCategoriesComing = false

  constructor() {
    super()
    // Every collection that opens from here is loaded anew.
    this.service.flushCollectionsCache()
    this.load()
    this.on('event:online', () => this.load())
  }

  get isEmpty() {
    const isComing = this.isFeaturedComing || this.areCategoriesComing
    return !isComing && !this.featuredCollection && this.categories.length === 0
  }

  get isOffline() {
    return this.isEmpty && !this.environment.isOnline()
  }

  /** Each part shows as soon as it is there. */
  load() {
    if (!this.environment.isOnline()) return
    if (!this.featuredCollection && !this.isFeaturedComing) {
      this.isFeaturedComing = true
      this.loadFeatured()
        .catch(report)
        .finally(() => (this.isFeaturedComing = false))
    }
    if (this.categories.length === 0 && !this.areCategoriesComing) {
      this.areCategoriesComing = true
      this.loadCategories()
        .catch(report)
        .finally(() => (this.areCategoriesComing = false))
    }
  }

  onCollectionClicked(id: number) {
    void this.navigation.navigate('app.collection', { id })
  }

  private async loadFeatured() {
    const collection = await this.service.getFeaturedCollection()
    collection.displayImageUrl = this.service.getCollectionImageUrl('COLLECTION_FEATURE', collection)
    this.featuredCollection = collection
  }

  private async loadCategories() {
    const categories = await this.service.getCategoriesCollections()
    for (const collection of categories.flatMap(({ collections }) => collections))
      collection.rowDisplayImageUrl = this.service.getCollectionImageUrl('COLLECTION_ROW', collection)
    this.categories = categories
  }
}

const report = (error: unknown) => reportUnlessHttp(error, 'Collections cannot be shown')
