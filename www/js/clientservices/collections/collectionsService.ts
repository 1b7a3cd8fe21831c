import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { LocaleService } from '../account/localeService.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import type { RequestConfig } from '../core/http.ts'
import { MemberService } from '../core/memberService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type {
  CachedCollection,
  CollectionCategory,
  CollectionSection,
  ContentCollection,
  ContentItem,
  ContentItemType,
  Page,
  SizedImage,
} from './collections.ts'

const PAGE_SIZE = 50
/** In pixels. */
const SMALL = 384
const MEDIUM = 768

/** The library of collections, which has a server of its own. That may leave out lists in which nothing is. */
export class CollectionsService extends MemberService {
  private readonly locale = service(LocaleService)
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  private readonly navigation = service(NavigationService)
  /** Collections that the member has left for a related one, the latest last. */
  cachedCollections: CachedCollection[] = this.held('cachedCollections', () => [])

  /** Rejects with status 404 when there is none. */
  getFeaturedCollection() {
    return this.get<ContentCollection>('/collections/featured')
  }

  async getCategoriesCollections() {
    const categories = await this.getPages<CollectionCategory>('/collectioncategories')
    return categories.map((category) => ({ ...category, collections: category.collections ?? [] }))
  }

  getCollectionDetails(id: number | string) {
    return this.get<ContentCollection>(`/collections/${encodeURIComponent(id)}`)
  }

  async getCollectionContent(id: number) {
    const sections = await this.getPages<CollectionSection>(`/collections/${id}/content`)
    return sections.map((section) => ({ ...section, items: section.items ?? [] }))
  }

  async getRelatedCollections(id: number) {
    return (await this.get<ContentCollection[] | undefined>(`/collections/${id}/related`)) ?? []
  }

  /** Those of the ids that the server has. */
  async searchCollections(ids: (number | string)[]) {
    const params = { ids: [...new Set(ids)] }
    return (await this.get<ContentCollection[] | undefined>('/collections/search', { params })) ?? []
  }

  /** A picture that is large enough for its place. */
  getCollectionImageUrl(
    use: 'COLLECTION_FEATURE' | 'COLLECTION_VIEW' | 'COLLECTION_ROW',
    { images, image }: ContentCollection,
  ) {
    return getResizedImage(use === 'COLLECTION_ROW' ? SMALL : MEDIUM, images, image)
  }

  getCollectionItemImageUrl(type: ContentItemType, { images, imageUrl }: ContentItem) {
    if (type === 'IMAGE') return getResizedImage(MEDIUM, images, imageUrl)
    if (!['URL', 'DEEP_LINK', 'BRIGHTCOVE_VIDEO'].includes(type)) return undefined
    return getResizedImage(this.environment.isTablet() ? MEDIUM : SMALL, images, imageUrl)
  }

  cacheCollection(collection: CachedCollection) {
    this.cachedCollections.push(collection)
  }

  /** Takes the collection that was left last, if it is that one. */
  popCachedCollectionById(id: number) {
    return this.cachedCollections.at(-1)?.collection.id === id ? this.cachedCollections.pop() : undefined
  }

  flushCollectionsCache() {
    this.cachedCollections = []
  }

  /** Reads the collection, then shows it. Rejects when it cannot be had. */
  async goToCollection({ id }: { id?: number | string }): Promise<void> {
    if (!id) throw undefined
    await this.getCollectionDetails(id)
    await this.navigation.navigate('app.collection', { id })
  }

  /** From wherever the member is to the Explore tab's collections. Fulfilled as soon as they show. */
  async goToCollectionsTab() {
    const state = this.navigation.getCurrentState()?.name ?? ''
    if (state === 'app.tools')
      this.navigation.navigateWithoutReload('app.explore', { activeTabId: 'collections-tab' })
    else if (!['app.explore', 'app.collection', 'app.related-collection'].includes(state))
      await this.navigation.navigate('app.explore').catch(() => {})
  }

  /** For links to a collection that may not be shared: tells the member, and always rejects. */
  showCollectionNotAvailable(): Promise<never> {
    const popup = service(OverlayService).modalPopup
    void popup.alert({ title: t('OH_NO'), template: t('COLLECTION_NOT_AVAILABLE') }).catch(() => {})
    return Promise.reject(new Error('Collection deep link is disabled'))
  }

  /** One collection opens from another in a state of its own, so that each step back finds its collection. */
  getNextCollectionState(current = '') {
    return ['app.collection', 'app.related-collection'].includes(current)
      ? 'app.related-collection'
      : 'app.collection'
  }

  /** One page after the other. */
  private async getPages<Entry>(path: string) {
    const entries: Entry[] = []
    let pages = 1
    for (let page = 0; page < pages; page++) {
      const { content, totalPages } = await this.get<Page<Entry>>(path, { params: { page, size: PAGE_SIZE } })
      entries.push(...(content ?? []))
      pages = totalPages
    }
    return entries
  }

  private async get<Reply>(path: string, config: RequestConfig = {}) {
    const language = this.locale.getUpperCaseLocale().replace('_', '-')
    const headers = { 'Accept-Language': language }
    const address = this.environment.collectionsAPIURL + path
    return (await this.authHttp.get<Reply>(address, { ...config, headers })).data
  }
}

/** The smallest that is wide enough. */
function getResizedImage(minWidth: number, images: SizedImage[] = [], defaultImage?: string) {
  const fitting = [...images]
    .sort((one, other) => one.width - other.width)
    .find(({ width }) => width >= minWidth)
  return fitting?.image || defaultImage
}
