/*
 * Holds the two collections about dealing with thoughts, as data made by the helpers of items.ts.
 * The library places them second, after those about sleep. Being in one category, each is the
 * related collection of the other.
 */
import { chatGroup, collection, header, image, journey, meditation, mood, thought, words } from './items.ts'

const category = 'A lighter head'

/**
 * The content route hands out at most two sections at a time. Collection 3 has four, so the
 * journey arrives on its second page; collection 4 has two and fits on one.
 */
export const lighterHead = [
  collection({
    ...{ id: 3, category, shown: ['rain', 2] },
    name: 'Untangle your thoughts',
    description: 'What to do with a thought that goes round and round.',
    sections: [
      [
        words(
          'A thought is not an order, and it is not a fact. It is a sentence that your mind has made. You can look at it like any other sentence.',
        ),
        image(['rain', 3], 'Somebody with a yellow umbrella on a jetty'),
      ],
      [
        header('Catch one'),
        words(
          'Take the thought that came most often today. Write it down word for word, even if it sounds harsh.',
        ),
        thought('REFRAME'),
      ],
      [
        header('Or let them pass'),
        words('Not every thought needs an answer. Some only want to be seen on their way.'),
        meditation('COMPLETED_DEFUSION'),
        chatGroup('SUN1900'),
      ],
      [header('Then follow it for a few days'), journey(5)],
    ],
  }),
  collection({
    ...{ id: 4, category, shown: ['forest'] },
    name: 'Kinder words for yourself',
    description: 'You talk to yourself all day. It may as well be friendly.',
    sections: [
      [
        header('Would you say it to a friend?'),
        words(
          'Listen to how you speak to yourself after a mistake. Then imagine that a friend had made it, and say to yourself what you would say to them.',
        ),
        meditation('COMPLETED_SELF_COMPASSION'),
      ],
      [
        header('One good thing, every evening'),
        words(
          'It can be tiny: the light on a wall, a green traffic light. Minds learn what we let them practice.',
        ),
        thought('GRATITUDE'),
        mood,
      ],
    ],
  }),
]
