/** What is spoken. `node server/relax/media/speak.mjs` makes the sounds anew after a change. */
export interface Narration {
  /** The name of its file, without the ending. */
  name: string
  /** Seconds of silence after a sentence. They are twice as long after a paragraph. */
  pause: number
  /**
   * Each string is one paragraph and may hold several sentences. Where a string ends therefore
   * matters for the rhythm as well as for reading: by the rule for `pause`, a break between two
   * strings of `slowBreaths` lasts 5 seconds, while one between two sentences inside a string
   * lasts 2.5. Splitting a string in two or joining two of them changes the length of the
   * recording even if no word changes. The order of the array is the order in which `speak` gets
   * the paragraphs.
   */
  paragraphs: string[]
}

/**
 * `speak.mjs` walks through the values of this object, so a new entry gets its sound without a
 * change to the script. Arguments are compared with `name`, not with the key: `when-panic-comes`
 * picks the second entry, `panic` picks none. The name also becomes part of a URL whose path is
 * the output file, so plain letters and hyphens keep it unchanged, while a space would turn into
 * `%20`. Names must differ, or two entries would share one file. `satisfies` checks each entry
 * against `Narration` and still keeps the exact keys, so a misspelt `narrations.…` fails in the
 * type check.
 */
export const narrations = {
  slowBreaths: {
    name: 'slow-breaths',
    pause: 2.5,
    paragraphs: [
      'Sit or stand the way you are. Nothing has to be ready for this.',
      'Breathe in through your nose, as if you were smelling something good. Now let the air out through your mouth, slowly, as if you were cooling a cup of tea.',
      'Again, in through the nose. And out, a little longer than in.',
      'The long way out is the part that calms. It tells your heart that there is no hurry.',
      'In. And slowly out. Let your shoulders go down with the air.',
      'In. And slowly out. Let your jaw be loose.',
      'In. And slowly out. There is nothing else to do right now.',
      'Let your breath find its own pace again. You can come back to this at any time, in a queue, on a train, before a door that you have to open.',
    ],
  },
  panic: {
    name: 'when-panic-comes',
    pause: 2,
    paragraphs: [
      'You are having a hard moment. It feels dangerous, and it will pass. I will stay with you while it does.',
      'Put both feet on the floor. Press them down. Feel that the floor carries you.',
      'Your heart is fast because your body wants to protect you. It is strong, and it knows how to slow down again.',
      'Breathe out first. All the way. Then let the next breath come in by itself.',
      'Now look around. Find something blue. Find something round. Find something that has been there for years.',
      'Breathe out, slowly. Touch something near you. Is it warm or cold? Is it rough or smooth?',
      'The wave has a top, and then it goes down. You do not have to push it. You only have to float.',
      'Breathe out once more. Notice what is a little easier than a minute ago. However small it is, it is the way back.',
    ],
  },
  muscles: {
    name: 'tighten-and-let-go',
    pause: 3.5,
    paragraphs: [
      'Lie down, or lean back. We will make each part of you tight for a moment, and then let it go. Never so much that it hurts.',
      'Make fists with both hands. Hold them. Hold them a little longer. And let go. Feel how your fingers grow warm.',
      'Pull your shoulders up to your ears. Hold. And let them fall.',
      'Press your eyes and your lips together, as if you had bitten into a lemon. Hold. And let your whole face go smooth.',
      'Make your belly hard. Hold. And let it be soft. Nobody is looking.',
      'Stretch your legs, and pull your toes towards you. Hold. And let go. Feel how heavy your legs are now.',
      'Go once more through your body, from your hands to your feet. If something is still tight, let it go with the next breath.',
      'Stay like this as long as you like.',
    ],
  },
  bodyScan: {
    name: 'a-walk-through-your-body',
    pause: 4,
    paragraphs: [
      'Make yourself comfortable, and close your eyes if you like. We will take a slow walk through your body. There is nothing to change on the way. You only say hello.',
      'Begin with your feet. Are they warm or cool? Is there a sock, a shoe, a blanket?',
      'Go up to your knees. Perhaps you feel nothing there. That is fine too.',
      'Feel where your weight rests. Let the ground have all of it.',
      'Come to your belly. It rises and falls by itself, and has done so all day without your help.',
      'Go on to your hands. Feel each finger from the inside.',
      'Come to your shoulders. They often carry things that nobody asked them to carry. They may put them down.',
      'And now your face. The forehead, the eyes, the corners of your mouth.',
      'Feel all of you at once, from your feet to the top of your head. Here you are.',
    ],
  },
  senses: {
    name: 'five-senses',
    pause: 4,
    paragraphs: [
      'When your head is full, your senses are a door out of it. Let us open it.',
      'Listen for the sound that is farthest away. Then for one in the room. Then for the quiet sound of your own breath.',
      'Open your eyes, if they were closed. Look at the light. Where does it come from, and where does it end?',
      'Look at one thing as if you had to draw it tomorrow. Its edge. Its shadow. A mark that you never noticed.',
      'Feel the air on your skin. Feel the cloth on your arms.',
      'Take a slow breath through your nose. Is there a smell, or none at all?',
      'None of this was planned or worried about. It was simply here, and so were you.',
    ],
  },
  leaves: {
    name: 'leaves-on-a-stream',
    pause: 4,
    paragraphs: [
      'Imagine that you sit beside a slow stream. The grass is dry, and you have time.',
      'Leaves float by on the water. Some are large, some are small.',
      'Soon a thought will come. It always does. When it comes, put it on a leaf, just as it is. Watch the leaf take it along.',
      'You need not push it. The water does the work.',
      'If a thought comes back, it gets another leaf. There are enough of them.',
      'Perhaps you think that this is not working. Put that on a leaf too.',
      'And if you notice that you have floated away with one of them, well done. You have noticed. Come back to the grass.',
      'Thoughts come and go. You are the one who sits on the bank.',
      'Look at the water once more. Then come back to the room, and bring the calm with you.',
    ],
  },
  kindness: {
    name: 'a-kind-word-for-yourself',
    pause: 3.5,
    paragraphs: [
      'Think of something that is hard for you right now. Not the hardest thing. One that you can hold for a few minutes.',
      'Put a hand on your chest, or on your arm. Feel that it is warm.',
      'Say to yourself, in your own words: this is hard. You do not have to explain it, and you do not have to compare it.',
      'Now remember that other people know this feeling. Somewhere, at this moment, somebody has the same knot in their chest. You are not the odd one out.',
      'Imagine a friend with your trouble. What would you say to them? How would your voice sound?',
      'Say the same thing to yourself, with the same voice. It may feel strange. Say it all the same.',
      'Take a breath. Your trouble may still be there. But now it has company.',
    ],
  },
  fallingAsleep: {
    name: 'falling-asleep',
    pause: 5,
    paragraphs: [
      'The day is over. What is not done will wait until tomorrow. It is good at waiting.',
      'Let your head sink into the pillow. Let the pillow do the holding.',
      'Your feet are heavy. Your legs are heavy. The bed carries them.',
      'Your hands are heavy. Your arms are heavy. There is nothing to hold.',
      'Imagine a house on a hill, far away. It is night there too. In one window after the other, somebody puts out the light.',
      'First the kitchen. Then the stairs. Then the room under the roof.',
      'Now the house is dark and warm. Outside, snow begins to fall, without a sound.',
      'You need not sleep. It is enough to rest. Sleep knows the way, and comes when it likes.',
      'Good night.',
    ],
  },
} satisfies Record<string, Narration>
