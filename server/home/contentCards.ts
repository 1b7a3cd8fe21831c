import type { FastifyInstance } from 'fastify'
import type { ContentCard } from '../../www/js/platform/messaging.ts'
import { open } from '../account/sessions.ts'
import { DAY } from '../ground/days.ts'
import { picture } from '../pictures/pictures.ts'
import type { Subsystem } from '../subsystem.ts'
import { languageNamed, translated } from '../translations/translate.ts'

export const cards: ContentCard[] = [
  {
    id: 'five-minutes',
    title: 'Do you have five minutes?',
    cardDescription: 'Here is a short exercise for a busy mind.',
    image: picture('forest', 1),
    extras: { category: 'For a busy mind', function: 'goToRelax' },
  },
  {
    id: 'habits',
    title: 'One small habit is enough',
    cardDescription: 'Pick the one that would do you the most good.',
    image: picture('room', 1),
    extras: { category: 'For this week', url: '/app/habits' },
  },
]

/** What the messaging service would send for the feed: another card every day, the same for everybody. */
export const contentCards: Subsystem = {
  routes(app: FastifyInstance) {
    app.get('/messaging/cards', open, ({ headers }) => {
      const day = Math.floor(Date.now() / DAY)
      const card = cards[day % cards.length]!
      // A new one, also where the member has dismissed that of the day before yesterday.
      const named = { ...card, id: `${card.id}-${day}` }
      return translated([named], languageNamed(headers['accept-language']))
    })
  },
}
