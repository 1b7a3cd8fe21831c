/** A chat group that everybody may join: with its code, or, without one, as if they had been invited. */
export interface Circle {
  name: string
  description: string
  /** Parted by semicolons. */
  curatedCategories: string
  code?: string
  owner: string
  others: string[]
  /** As in `past.ts`. */
  past: string
  /** What they say while somebody is there. */
  fresh: (readonly [firstName: string, line: string])[]
}

export const circles: Circle[] = [
  {
    name: 'Kitchen table',
    description: 'What we cook when nobody feels like cooking.',
    curatedCategories: 'Company;Everyday life',
    code: 'TABLE5',
    owner: 'Amina',
    others: ['Ruth', 'Theo'],
    past: `
6 18
Amina: Welcome to the table. Tell us what you ate today. Toast counts.
Theo: Toast.
Ruth: Then I’ll have toast as well, and we eat together.
`,
    fresh: [
      ['Amina', 'Today: rice, an egg, and whatever the egg found in the fridge.'],
      ['Theo', 'Beans. From the pan. Standing.'],
      ['Amina', 'I’ve burnt the onions and called it a recipe.'],
    ],
  },
  {
    name: 'New in town',
    description:
      'For everyone who knows the way to the supermarket and nobody in it yet. We tell each other about first cafés, first neighbors and first Fridays alone.',
    curatedCategories: 'Company',
    owner: 'Ivy',
    others: ['Maren', 'Caleb', 'Lucia', 'Theo'],
    past: `
20 19
Ivy: hiii, I made this because I ate lunch in my car three days in a row 🙈 who else is new somewhere?
Lucia: Me, five years ago! I joined a choir because I couldn’t bear the quiet. I can’t read music! Nobody has noticed!
Caleb: moved in march. my phone knows more people here than i do
Maren: When we came to Burlington, Ivy, I said good morning to the same woman with the red bag for four months. In the fifth she said: “I’m Joan.” It takes the time it takes.
6 18
Ivy: update!! somebody in the laundry asked if the dryer works. we talked for TEN minutes
Lucia: This is how it begins! With dryers!
Theo: Good dryer.
`,
    fresh: [
      [
        'Maren',
        'I’ve brought the neighbor her parcel, and we both forgot about the parcel for half an hour.',
      ],
      ['Theo', 'The man at the trailhead knows my name now. I don’t know his. Too late to ask.'],
      ['Maren', 'Is anybody here alone this evening? I’m about to make tea, and I’ll read along.'],
    ],
  },
  {
    name: 'Slow starts',
    description: 'Getting up is the first thing we do today. It counts.',
    curatedCategories: 'Everyday life',
    code: 'SLOW10',
    owner: 'Maren',
    others: ['Dev', 'Freya', 'Sam', 'Amina'],
    past: `
15 9
Maren: Good morning, everybody. I’m sitting on the edge of the bed, and that’s where I’ll stay for another minute.
Dev: boot time today: 47 minutes. no errors though
Freya: Got up. Not too bad.
Sam: good morning from somebody who is going to bed. one of you, have a coffee for me
3 9
Amina: Rule of the house: first the kettle, then the thoughts.
Maren: Thank you, Amina, I’ve written that on the cupboard.
Dev: kettle is up. thoughts pending
`,
    fresh: [
      ['Maren', 'The curtain is open. That’s all so far, and I’m quite pleased with it.'],
      ['Sam', 'slept five hours in one piece. it’s a record and i’d like a small medal'],
      ['Amina', 'Still in my dressing gown. The bread doesn’t mind.'],
    ],
  },
  {
    name: 'Missing someone',
    description:
      'You don’t have to be brave here, and nobody counts the months. We tell each other about those we miss: what they said, what they cooked, what they never found.',
    curatedCategories: 'Hard times;Company',
    owner: 'Ruth',
    others: ['Walter', 'Omar', 'Maren', 'Connor'],
    past: `
28 17
Ruth: My Frank has been gone for six years. I still buy the pears he liked. I don’t even care for pears.
Walter: My Ellen hid the good scissors in 2009. I have not found them. I hope I never do. Walter and Biscuit
Omar: That’s a lovely thing to go on looking for, Walter. Ruth, what kind of pears?
Ruth: The hard ones, dear. One had to be patient with them. With him, too.
7 20
Connor: My brother’s birthday today. I went to the diner and had his order. Pancakes with hot sauce. It’s terrible.
Maren: Thank you for telling us, Connor. I’ll think of the two of you when I next see a diner.
Walter: You did right, son. Walter and Biscuit
`,
    fresh: [
      [
        'Maren',
        'I found a shopping list in an old coat today. “Milk, stamps, something nice.” I’ve kept it.',
      ],
      ['Connor', 'Some days it’s just there. Today it’s just there.'],
      ['Maren', 'If anybody wants to say a name here, we’d be glad to hear it.'],
    ],
  },
  {
    name: 'Between two jobs',
    description: 'Applications, waiting, and Tuesdays that look like Sundays. We keep each other company.',
    curatedCategories: 'Hard times',
    code: 'NEXT42',
    owner: 'Mateo',
    others: ['Dev', 'Connor', 'Nadia'],
    past: `
17 10
Mateo: 23 applications, 4 answers, 1 of them friendly. I’m framing that one.
Dev: got rejected by a company i forgot i applied to. felt like a breakup with a stranger
Nadia: What helps me: one application, then shoes on and around the block. Never two in a row.
4 11
Connor: Interview this morning. I said what I can do and what I can’t. We’ll see.
Mateo: That’s 1 more than yesterday. Proud of you!
`,
    fresh: [
      ['Nadia', 'One letter written today. Closed the laptop at noon, on purpose.'],
      ['Connor', 'They said they’ll call on Friday. I’ve stopped asking which one.'],
    ],
  },
  {
    name: 'Phones in the hallway',
    description: 'At ten, we put them to bed. In the morning we tell each other how it went.',
    curatedCategories: 'Sleep',
    code: 'HALL22',
    owner: 'Caleb',
    others: ['Elena', 'Sam', 'Grace', 'Nadia'],
    past: `
12 8
Caleb: night one. phone in the hallway. i visited it twice
Elena: Mine lay in the fruit bowl and glowed like a small, worried moon.
Grace: does it count if I put it under the bed?
Caleb: grace. no
Nadia: I bought an alarm clock for nine dollars. It can do one thing. I envy it.
2 8
Caleb: five nights!! i read a book. it had pages
Sam: spoilers please
`,
    fresh: [
      ['Nadia', 'Six nights out of seven. On the seventh I read about volcanoes until two.'],
      ['Sam', 'my phone and i are taking a break. it’s not taking it well'],
    ],
  },
  {
    name: 'Awake at three',
    description:
      'For the hours in which nobody else writes back. You can talk, or only be here: somebody else’s light is on as well.',
    curatedCategories: 'Sleep;Worry',
    owner: 'Elena',
    others: ['Sam', 'Nadia', 'Jonah', 'Henry'],
    past: `
9 3
Elena: The street is so quiet that one could fold it up and put it away.
Henry: Dad was up again. He’s asleep now, and I’m the one who’s awake. It’s all right. I only wanted to tell someone.
Nadia: I’m here, Henry. Warm hands, slow breath out. You’ve done enough for one night.
Jonah: also here. also not asleep. sorry, that sounds like a competition
1 3
Sam: lights on in four windows across the street. i waved. one waved back
Elena: Then there are six of us.
`,
    fresh: [
      ['Sam', 'who else is here? no need to say anything clever'],
      ['Nadia', 'Counting backwards from a hundred in sevens. I always get lost at 58, and that’s the idea.'],
    ],
  },
  {
    name: 'Sunday evenings',
    description: 'Monday hasn’t begun yet. Until it does, we keep each other company.',
    curatedCategories: 'Worry',
    code: 'SUN1900',
    owner: 'Jonah',
    others: ['Zoe', 'Nadia', 'Amina'],
    past: `
14 19
Jonah: it’s 7 pm and my stomach has opened monday’s e-mails already. sorry. hello
Zoe: I drew my Monday. It has very small feet.
Nadia: Mine gets a list with three things on it. The fourth has to wait outside.
Amina: Soup on the stove, phone in the bread bin. Come and sit down.
7 19
Zoe: Small feet again. I’ve given it shoes.
Jonah: this helped more than it should have
`,
    fresh: [
      ['Amina', 'It’s only the evening. It just looks like Monday from behind.'],
      ['Nadia', 'Three things for tomorrow, then the list is closed. Who joins in?'],
    ],
  },
]
