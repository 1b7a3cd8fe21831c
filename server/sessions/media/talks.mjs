/** What the coaches say in the recorded sessions: a slide each, with its words large beside them. */
export const talks = [
  {
    name: 'a-busy-mind-means-well',
    coach: 'Noa',
    voice: 'slt',
    scene: 'dawn',
    slides: [
      [
        'A busy mind means well',
        'Hello everybody, and welcome. I am Noa. Today we talk about busy minds. Yours is fine: it is trying to look after you.',
      ],
      [
        'An alarm is not a fire',
        'Think of a smoke alarm. It does not know toast from fire. So it rings for both. Worry does the same: it is loud, and often too early.',
      ],
      [
        'Say it in one word',
        'So what can you do when it rings? First, give it a name. One word is enough. Work. Money. Mom. A worry with a name is smaller than one without.',
      ],
      [
        'Out for longer than in',
        'Now breathe out with me. Longer than you breathe in. And once more. Your shoulders may come down a little. That is all it takes.',
      ],
      [
        'What is your word today?',
        'Thank you for being here. I have one small question for you. What is your word today? Write it to me, or keep it for yourself.',
      ],
    ],
  },
  {
    name: 'bring-the-ball-back',
    coach: 'Marcus',
    voice: 'rms',
    scene: 'sea',
    slides: [
      [
        'Warm up your eyes',
        'Good to see you, team. Marcus here. No running today, I promise. Today we train something smaller. We train noticing.',
      ],
      [
        'Three blue things',
        'Look up from the screen for a moment. Find three things that are blue. Take your time. I will wait right here.',
      ],
      [
        'Your mind runs off',
        'Did your mind run off? Of course it did. That is no foul. You go and get the ball. And you play on.',
      ],
      [
        'Every return counts',
        'Here is the secret. Bringing it back is the exercise. Each time counts. And nobody sees the score but you.',
      ],
      [
        'Where will you try it?',
        'So here is your game plan. Pick one place for tomorrow. The bus, the shower, the line for coffee. Notice three things there. See you next week.',
      ],
    ],
  },
  {
    name: 'three-sounds-at-night',
    coach: 'Yuki',
    voice: 'slt',
    scene: 'night',
    slides: [
      [
        'Three sounds at night',
        'Good evening. I am Yuki. This one is for the nights. When you lie awake, you need only your ears.',
      ],
      [
        'One far away',
        'Listen for something far away. A car. The wind. A train. Let it come to you. Do not look for it.',
      ],
      [
        'One in the room',
        'Now something near. The clock. The heater. Somebody who sleeps. It does not have to be a nice sound.',
      ],
      [
        'One of your own',
        'And now your own breath. It has been there all day. That makes three. Start again if you like. Good night.',
      ],
    ],
  },
]
