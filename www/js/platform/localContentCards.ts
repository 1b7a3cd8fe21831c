import type { ContentCard, ContentCardClient } from './messaging.ts'

/** Stands in for the messaging service: the local server has its cards. A dismissed one is back after a restart. */
export function localContentCards(server: string): ContentCardClient {
  const dismissed = new Set<string>()
  return {
    async getContentCards() {
      const cards = (await (await fetch(`${server}/messaging/cards`)).json()) as ContentCard[]
      return cards.map((card) => ({ ...card, dismissed: dismissed.has(card.id) }))
    },
    logContentCardDismissed: (id) => void dismissed.add(id),
    logContentCardImpression() {},
    logContentCardClicked() {},
    requestContentCardsRefresh() {},
  }
}
