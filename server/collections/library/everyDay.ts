/*
 * Holds the three collections for ordinary and for hard days, built from the helpers of items.ts
 * while the module loads. The library puts this array last, which matters twice: its category
 * closes the list of categories, and its final entry is the one that the featured route returns.
 * Most items come from calls, but mood and hopeBoard are ready-made objects and stand in the lists
 * without parentheses.
 */
import {
  audio,
  collection,
  film,
  habit,
  header,
  hopeBoard,
  image,
  link,
  meditation,
  mood,
  thought,
  tool,
  words,
} from './items.ts'

/**
 * The fourth distinct category in library order. With two categories to a page it is therefore
 * found on page 1, counted from 0, beside “People”.
 */
const category = 'Every day'

/**
 * Whatever stands last here is featured, at present id 10. A new collection meant only for the
 * list belongs further up. The ids skip 9, which is taken in people.ts; gaps do no harm, since
 * lookups compare ids and not positions.
 */
export const everyDay = [
  collection({
    ...{ id: 7, category, shown: ['noon'] },
    name: 'Ten minutes outside',
    description: 'What happens in your head when you leave the house, and why it need not be sport.',
    sections: [
      [
        words(
          'Daylight sets the clock that lets you sleep at night. Ten minutes in the morning do more than an hour in the afternoon.',
        ),
        image(['noon', 2], 'A path over green hills'),
        habit(8, 'Note your minutes outside. The way to the bus counts.'),
      ],
    ],
  }),
  collection({
    ...{ id: 8, category, shown: ['sea'] },
    name: 'A pause in a full day',
    description: 'Three breaks that fit between two meetings.',
    sections: [
      [
        header('The slow cup'),
        words('Drink one cup of anything without doing something else. Notice the first sip, and the last.'),
        header('The long breath'),
        words('Breathe in for four counts and out for six. After ten rounds your heart has noticed.'),
        meditation('COMPLETED_BREATHING'),
        link('More exercises', '/app/relax', ['forest', 1]),
      ],
    ],
  }),
  collection({
    ...{ id: 10, category, shown: ['dusk', 1] },
    name: 'After a hard day',
    description: 'You need not be brave any more today. Here is what may help until you go to bed.',
    sections: [
      [
        words(
          'Hard days end like all others, only later. Do one of these things, or none. Eat something warm first, if you can.',
        ),
        mood,
      ],
      [
        header('Put it down for a moment'),
        audio('Put the day down', 'put-the-day-down'),
        meditation('COMPLETED_MUSCLE_RELAXATION'),
        tool('CALM_REMINDERS', 'Choose what calms you, for the next hard day.'),
      ],
      [
        header('Let your eyes rest'),
        film(
          'An evening by the fire',
          'an-evening-by-the-fire',
          ['night', 3],
          'Nobody speaks in this film.\n\nA small fire burns in the dark. It crackles, and sparks rise and go out among the stars.\n\nIf you cannot see the film, put your hands around something warm, and listen.',
        ),
      ],
      [
        header('Leave it on paper'),
        words(
          'Three sentences are enough: what happened, what it did to you, and what you would tell a friend who had such a day.',
        ),
        thought('JOURNAL'),
      ],
      [
        header('Keep something good in sight'),
        words('A face, a place, a dog asleep in the sun: put one picture where you will find it again.'),
        hopeBoard,
      ],
    ],
  }),
]
