import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import type { FeedItemParams } from '../../clientservices/home/feed.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { messaging, type ContentCard } from '../../platform/messaging.ts'

/** What the messaging service adds to the feed. */
export class ContentCards extends Controller {
  cards: FeedItemParams[] = []
  private isDue = true
  private areCounted = false

  /** The next fetch asks the service again. It is told once for each user context that the cards were seen. */
  renew({ isNewContext = false } = {}) {
    this.isDue = true
    if (isNewContext) this.areCounted = false
  }

  fetch() {
    // Before, it would answer the cards of nobody.
    service(AnalyticsService).onceUserIdentitySet(() => void this.fetchNow())
  }

  dismiss(id: string) {
    messaging.cards?.logContentCardDismissed(id)
    messaging.cards?.requestContentCardsRefresh()
    this.cards = this.cards.filter((card) => card.id !== id)
  }

  private async fetchNow() {
    const client = messaging.cards
    if (!client || !this.isDue || this.hasEnded) return
    this.isDue = false
    try {
      const cards = await client.getContentCards()
      if (this.hasEnded) return
      this.cards = cards.filter(isCurrent).map(asFeature)
      if (!this.areCounted) for (const { id } of this.cards) client.logContentCardImpression(id!)
      this.areCounted = true
    } catch (error) {
      this.cards = []
      this.isDue = true
      console.warn('The cards of the messaging service cannot be had', error)
    }
  }
}

const isCurrent = ({ dismissed, expiresAt }: ContentCard) =>
  !dismissed && (!expiresAt || expiresAt * 1000 >= Date.now())

function asFeature({ id, title, cardDescription, image, extras }: ContentCard): FeedItemParams {
  const { category, url, event, eventData, functionParams, hideOverlay, isImageCard, ...others } =
    readExtras(extras)
  return {
    ...{ id, title, category, url, event, eventData, functionParams },
    function: others.function,
    type: 'braze',
    brazeCard: true,
    imageUrl: image,
    authorsNote: cardDescription,
    hideOverlay: hideOverlay === 'true',
    isBrazeImageCard: isImageCard === 'true',
  }
}

function readExtras(extras: ContentCard['extras']): Record<string, string | undefined> {
  if (typeof extras !== 'string') return extras ?? {}
  try {
    return JSON.parse(extras) as Record<string, string>
  } catch (error) {
    console.error('The details of a content card cannot be read', error)
    return {}
  }
}
