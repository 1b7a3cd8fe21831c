/*
 * Holds the two collections about sleep as data, put together by the helpers of items.ts when the
 * module loads. Each inner list becomes one section on the screen, and its order is the reading
 * order. The library places this array first, so its category also leads the list of categories.
 * Meditations are looked up during loading, whereas the group code stays in the item until a
 * request for the content turns it into an id.
 */
import {
  audio,
  chatGroup,
  collection,
  film,
  habit,
  header,
  image,
  meditation,
  page,
  thought,
  tool,
  words,
} from './items.ts'

/**
 * Shared by both entries through the shorthand property. Grouping and related collections compare
 * this text exactly, so a second spelling would make a second category.
 */
const category = 'Better nights'

/**
 * The ids are written by hand and must be unique across the whole library, because a lookup by id
 * stops at the first match. They also lead the ids of sections and items: in collection 1 the
 * third section is 103, and the thought in it is 10303.
 */
export const betterNights = [
  collection({
    ...{ id: 1, category, shown: ['night'] },
    name: 'When worry keeps you awake',
    description: 'Five things to try tonight. None of them is difficult, and none needs the light on.',
    sections: [
      [
        words(
          'At night every worry is taller than it is by day. That is not you: a tired mind looks for danger.',
        ),
        image(['night', 1], 'A small house under the stars', 'It is late, and nothing has to be solved now.'),
      ],
      [
        header('Send the worry away until tomorrow'),
        words('Not for good. It gets an appointment, and until then you are closed.'),
        audio('An appointment for your worry', 'an-appointment-for-your-worry'),
      ],
      [
        header('Put it on paper'),
        words(
          'Write the worry down in one line, and below it the first small thing you could do tomorrow. Then put the paper away, out of reach of the bed.',
        ),
        thought('JOURNAL'),
      ],
      [
        header('Get up, if it takes long'),
        words(
          'When you have been awake for about twenty minutes, sit somewhere else, with little light and something dull to read. Go back when your eyes are heavy. The bed then stays a place for sleep.',
        ),
        habit(2, 'Note how long you slept. Do it in the morning, not at night.'),
      ],
      [
        header('You are not the only one awake'),
        words('Others lie awake too, and some of them write to each other. Reading along is enough.'),
        chatGroup('OWLS24'),
      ],
      [header('And when the light is out'), meditation('COMPLETED_BEDTIME')],
    ],
  }),
  collection({
    ...{ id: 2, category, shown: ['dusk'] },
    name: 'An evening that slows down',
    description: 'How the last hour before bed can carry you into sleep.',
    sections: [
      [
        header('An hour without news'),
        words(
          'Choose a time at which the phone goes to another room. An old alarm clock costs less than a bad night.',
        ),
        image(['room', 2], 'A lamp beside a green sofa'),
      ],
      [
        header('The same three things, every evening'),
        words(
          'Wash your face, put out tomorrow’s clothes, read two pages. What you do is not important. That it is always the same, is.',
        ),
        tool('SLEEP_ROUTINE', 'Put your own evening together, and be reminded when it begins.'),
        film(
          'Rain on the lake',
          'rain-on-the-lake',
          ['rain', 2],
          'Nobody speaks in this film.\n\nRain falls on a lake. Each drop draws a ring, the rings grow, meet and go. Behind them stand dark trees.\n\nIf you cannot see the film, listen to the rain, or remember one that you liked: on a tent, on a roof, at a window.',
        ),
      ],
      [
        header('Look back after a week'),
        habit(2, 'After a week, look back: did the nights change?'),
        page('sleep-diary', ['night', 2], 'Opens a page that you can print'),
      ],
    ],
  }),
]
