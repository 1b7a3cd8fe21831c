/*
 * Builds a list of eight collections once, while the module loads. Small helpers each return one
 * plain item, and the lists of items are handed to collection(), which adds the pictures, the
 * author and the link. It also draws the id from a counter, so the place of a collection in the
 * list decides its number. Items themselves get no id here.
 */
import type { ContentCollection, ContentItem } from '../../www/js/clientservices/collections/collections.ts'
import { picture } from '../pictures/pictures.ts'

/**
 * Omit takes the shared type's sections out, so that they can be declared below in another shape:
 * bare lists of items, with no object or id around a section.
 */
export interface Collection extends Omit<ContentCollection, 'sections'> {
  category: string
  /** Each list is a section of the screen. */
  sections: Item[][]
}

/**
 * Without id in the type, an entry that is written out by hand, such as the one of type MOOD, need
 * not supply one, and the compiler objects if it does.
 */
type Item = Omit<ContentItem, 'id'>
/**
 * The argument list of picture() as a tuple. An entry can thus name its picture as data, ['night']
 * or ['night', 1], and pictured() spreads it into the call. If the parameters of picture() change,
 * the entries that no longer fit fail to compile.
 */
type Pictured = Parameters<typeof picture>

const header = (text: string): Item => ({ type: 'HEADER', text, fontSize: 'H2' })
const words = (text: string): Item => ({ type: 'TEXT', text })
/**
 * A caption that is left out stays in the object as undefined, and JSON.stringify drops such keys,
 * so it does not show up in JSON.
 */
const image = (shown: Pictured, altText: string, caption?: string): Item => ({
  ...{ type: 'IMAGE', altText, caption },
  ...pictured(shown),
})
/**
 * The type accepts any number, so a habitId that belongs to no habit is not noticed here.
 */
const habit = (habitId: number, description: string): Item => ({ type: 'HABIT', habitId, description })
const thought = (thoughtType: string): Item => ({ type: 'THOUGHT', thoughtType })

/**
 * Gives one address in two forms: alone, and as the only entry of a list with widths. Items spread
 * both in under these names, while collection() stores the single address as image.
 */
function pictured(shown: Pictured) {
  const address = picture(...shown)
  return { imageUrl: address, images: [{ width: 768, image: address }] }
}

/**
 * Has to stand above the list: the calls run while the module loads, and reading a let before its
 * declaration has run throws. The same holds for the arrow functions above, but not for pictured()
 * and collection(), which are hoisted.
 */
let nextId = 1
function collection(
  category: string,
  name: string,
  shown: Pictured,
  description: string,
  sections: Item[][],
): Collection {
  // The value before the increment is used, so the first call gets 1 and the eighth gets 8. A
  // collection inserted in the middle renumbers those behind it: one placed before “When you feel
  // alone” would move that from 5 to 6, and its link with it. Adding at the end leaves the
  // existing ids as they are.
  const id = nextId++
  const { imageUrl, images } = pictured(shown)
  // The same id goes into the record and into deepLinkUrl, so the two cannot drift apart. The
  // author's name and picture are the same for each collection; the cover picture comes from the
  // shown argument.
  return {
    ...{ id, category, name, description, image: imageUrl, images, sections },
    authorName: 'The Hollbrin team',
    authorImage: picture('dawn', 3),
    deepLinkUrl: `https://www.tarnwick.example/collections/${id}`,
    deepLinkEnabled: true,
  }
}

/** In the order in which Explore shows them. */
export const library: Collection[] = [
  collection(
    'Better nights',
    'When worry keeps you awake',
    ['night'],
    'Five things to try tonight. None of them is difficult, and none needs the light on.',
    [
      [
        words(
          'At night every worry is taller than it is by day. That is not you: a tired mind looks for danger.',
        ),
        image(['night', 1], 'A small house under the stars', 'It is late, and nothing has to be solved now.'),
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
    ],
  ),
  collection(
    'Better nights',
    'An evening that slows down',
    ['dusk'],
    'How the last hour before bed can carry you into sleep.',
    [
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
        habit(2, 'After a week, look back: did the nights change?'),
      ],
    ],
  ),
  collection(
    'A lighter head',
    'Untangle your thoughts',
    ['rain', 2],
    'What to do with a thought that goes round and round.',
    [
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
      [header('Then follow it for a few days'), { type: 'GUIDED_JOURNEY', guidedJourneyId: 5 }],
    ],
  ),
  collection(
    'A lighter head',
    'Kinder words for yourself',
    ['forest'],
    'You talk to yourself all day. It may as well be friendly.',
    [
      [
        header('Would you say it to a friend?'),
        words(
          'Listen to how you speak to yourself after a mistake. Then imagine that a friend had made it, and say to yourself what you would say to them.',
        ),
        thought('GRATITUDE'),
      ],
      [
        header('One good thing, every evening'),
        words(
          'It can be tiny: the light on a wall, a green traffic light. Minds learn what we let them practice.',
        ),
        { type: 'MOOD' },
      ],
    ],
  ),
  collection(
    'People',
    'When you feel alone',
    ['sea', 1],
    'Small ways back to others, for days on which calling somebody is too much.',
    [
      [
        words(
          'Nearly everybody feels alone at times, even in company. It is a signal like hunger: it says what you need, and nothing about what you are worth.',
        ),
        image(['sea', 2], 'A sailing boat on a calm sea'),
      ],
      [
        header('Begin with two lines'),
        words(
          'Write to somebody you have not heard from in a long time: “I thought of you today. How are you?” That is enough. Most people are glad, and say so.',
        ),
        habit(10, 'Note the time you spend with friends. Messages count.'),
        { type: 'GOAL', title: 'Meet one person this week', description: 'A walk, a coffee, a call.' },
      ],
    ],
  ),
  collection(
    'People',
    'Saying no without a fight',
    ['dawn', 2],
    'For everybody who says yes and regrets it in the evening.',
    [
      [
        header('Buy some time'),
        words('“Let me look at my week, I’ll tell you tomorrow.” You owe nobody an answer on the spot.'),
        header('Then keep it short'),
        words('“I can’t take that on.” A reason is polite; three reasons are an invitation to argue.'),
        { type: 'GOAL', title: 'Say no once this week', description: 'Choose something small.' },
      ],
    ],
  ),
  collection(
    'Every day',
    'Ten minutes outside',
    ['noon'],
    'What happens in your head when you leave the house, and why it need not be sport.',
    [
      [
        words(
          'Daylight sets the clock that lets you sleep at night. Ten minutes in the morning do more than an hour in the afternoon.',
        ),
        image(['noon', 2], 'A path over green hills'),
        habit(8, 'Note your minutes outside. The way to the bus counts.'),
      ],
    ],
  ),
  collection('Every day', 'A pause in a full day', ['sea'], 'Three breaks that fit between two meetings.', [
    [
      header('The slow cup'),
      words('Drink one cup of anything without doing something else. Notice the first sip, and the last.'),
      header('The long breath'),
      words('Breathe in for four counts and out for six. After ten rounds your heart has noticed.'),
      {
        type: 'DEEP_LINK',
        title: 'More exercises',
        mobileDeepLink: '/app/relax',
        ...pictured(['forest', 1]),
      },
    ],
  ]),
]
