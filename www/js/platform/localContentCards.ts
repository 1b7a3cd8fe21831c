import type { ContentCard, ContentCardClient } from './messaging.ts'
import { plainStore } from './plainStore.ts'

const DISMISSED = 'dismissed_content_cards'

/** Stands in for the messaging service: the local server has its cards, and the phone remembers the dismissed ones. */
export function localContentCards(server: string, language: () => string): ContentCardClient {
  const dismissed = () => plainStore.get(DISMISSED)?.split(' ') ?? []
  return {
    async getContentCards() {
      const headers = { 'Accept-Language': language() }
      const cards = (await (await fetch(`${server}/messaging/cards`, { headers })).json()) as ContentCard[]
      return cards.map((card) => ({ ...card, dismissed: dismissed().includes(card.id) }))
    },
    logContentCardDismissed: (id) => plainStore.set(DISMISSED, [...dismissed(), id].join(' ')),
    logContentCardImpression() {},
    logContentCardClicked() {},
    requestContentCardsRefresh() {},
  }
}
