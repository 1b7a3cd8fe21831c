/*
 * Holds the three collections about other people: being alone, saying no, and being close to
 * somebody. The helpers of items.ts build them when the module loads, and the library places them
 * third. Recordings and printable pages are named by keys that the compiler checks, so a misspelt
 * one fails to compile. Habits and communities are given as bare numbers, which get no such check.
 */
import {
  audio,
  chatGroup,
  collection,
  community,
  goal,
  habit,
  header,
  image,
  page,
  thought,
  tool,
  words,
} from './items.ts'

/**
 * Ties the three together: asked for what is related to collection 5, the server finds the others
 * with this exact text and answers 6 and 9.
 */
const category = 'People'

/**
 * Array order, not id, decides what is shown first. Collection 9 therefore comes before 7 and 8,
 * which the library adds after this array. When adding one, take an id that no category file uses;
 * the next number after the highest here, 10, is already taken in everyDay.ts.
 */
export const people = [
  collection({
    ...{ id: 5, category, shown: ['sea', 1] },
    name: 'When you feel alone',
    description: 'Small ways back to others, for days on which calling somebody is too much.',
    sections: [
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
        goal('Meet one person this week', 'A walk, a coffee, a call.'),
      ],
      [
        header('Who is there for you?'),
        words(
          'Mostly there are more people than come to mind on a lonely evening. Write them down on a good day.',
        ),
        tool('CIRCLE_OF_SUPPORT', 'Your people, and how each of them helps.'),
        community(11),
        chatGroup('TABLE5'),
      ],
    ],
  }),
  collection({
    ...{ id: 6, category, shown: ['dawn', 2] },
    name: 'Saying no without a fight',
    description: 'For everybody who says yes and regrets it in the evening.',
    sections: [
      [
        header('Buy some time'),
        words('“Let me look at my week, I’ll tell you tomorrow.” You owe nobody an answer on the spot.'),
        header('Then keep it short'),
        words('“I can’t take that on.” A reason is polite; three reasons are an invitation to argue.'),
        goal('Say no once this week', 'Choose something small.'),
      ],
    ],
  }),
  collection({
    ...{ id: 9, category, shown: ['room', 3] },
    name: 'Closer again',
    description: 'For two people who have lost sight of each other between work, laundry and phones.',
    sections: [
      [
        words(
          'Closeness seldom breaks. Mostly it gets thin, because nobody has time to look after it. It grows back the same way: by small things, often.',
        ),
        image(['dusk', 2], 'Evening light over still water'),
      ],
      [
        header('Begin with a wish'),
        words('Before you say anything, remember what you like about them. One minute is enough.'),
        audio('Somebody you like', 'somebody-you-like'),
      ],
      [
        header('Ask better questions'),
        words('“How was your day?” gets “Fine.” Here are ten that get more.'),
        page('ten-questions', ['noon', 1], 'Opens a page that you can print or send'),
      ],
      [
        header('Say thank you for something old'),
        words('For the soup when you were ill. For the letter. Write it down first, and then tell them.'),
        thought('GRATITUDE'),
        community(4),
        goal('An evening without phones', 'Put both in the kitchen drawer at eight.'),
      ],
    ],
  }),
]
