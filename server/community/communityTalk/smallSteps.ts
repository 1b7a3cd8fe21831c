/** Here, everybody shares a step that they have done. */
export const smallSteps = `
18 Mateo: Run to the bridge and back without looking at my watch
- Theo: How was it?
- Mateo: 4.2 kilometers. I looked afterwards.
9 Grace: Ask one question in the seminar
- Ivy: omg what did you ask
- Grace: if the window could be opened. it counts?
- Omar: It counts double.
20 Robin: Walk the first stop instead of waiting for the bus
- Mateo: Every walked stop is a stop!
12 Dev: Close all the tabs I’m keeping “for later”
- Caleb: How many?
- Dev: 214. i feel lighter and slightly less informed
17 Nadia: Stay on the subway for one stop, with Connor on the phone
- Connor: She did three.
- Ruth: Three! I’m so proud of you both.
10 Henry: Ask my sister to take Dad for one Saturday
- Freya: What did you do with it?
- Henry: I slept, and then I bought a newspaper and read all of it.
21 Jonah: Send the e-mail without reading it a ninth time
- Elena: And the sky stayed up?
- Jonah: So far. I’m watching it.
8 Connor: Tell a colleague why I don’t drink
19 Lucia: Sing in front of my sister, with my eyes open
- Amina: I want to hear this so much.
11 Ruth: Give his winter coat to somebody who is cold
- Maren: Dear Ruth. I’m holding my cup of tea up to you.
- Henry: That’s not a small step.
- Ruth: No. But I only had to walk as far as the church.
22 Caleb: Charge the phone in the kitchen for one week
- Robin: This changed my mornings. How was yours?
- Caleb: I have met my ceiling. It’s nice.
16 Ivy: Call mom before I’m sad instead of after 💛
7 Theo: Tell somebody where I’m hiking
- Eli: Good man.
18 Freya: Say yes when somebody offers help with the boxes
- Walter: That’s how my back was saved. Walter
13 Zoe: Hand in the sketch, not the perfect one
- Dev: ship it!!
9 Omar: Make the doctor’s appointment that I tell others to make
- Sam: as a nurse i’m giving you a sticker
- Omar: I’ll wear it.
20 Amina: Eat lunch at a table, sitting down, like a person
- Nadia: With bread?
- Amina: What kind of question is that.
15 Elena: One evening without folding anything
6 Eli: Sleep without the radio on
- Ruth: What did you hear?
- Eli: Rain. The cat.
19 Maren: Read one poem aloud at the library evening
- Elena: Which one?
- Maren: The one about the geese. My voice shook, and nobody minded, and a man in the first row said thank you.
17 Walter: Learn how to make a video call to my grandson
- Ivy: did it work??
- Walter: He saw mostly my ear, and Biscuit. He was very pleased with both. Walter
4 Sam: Go to bed straight after the shift, not after one more episode
- Caleb: How?
- Sam: i told the tv it was over between us
21 Nadia: Drive over the long bridge
- Connor: You what!!
- Nadia: Windows open, singing badly. I was afraid the whole way, and I did the whole way.
- Lucia: SINGING BADLY IS SINGING!
10 Mateo: Take a rest day, and don’t make up for it
- Theo: Harder than the hills.
18 Robin: Tell my friend that I’m not “fine, busy”
- Omar: How did they take it?
- Robin: They said “me neither”. We talked for two hours.
12 Henry: Put my own name in the calendar, on Thursday at four
- Freya: And who came?
- Henry: I did. We went for a walk.
20 Grace: Eat in the dining hall, not in my room
- Ivy: 💛💛 come sit with me in spirit
14 Jonah: Say “no, thank you” to a meeting
- Dev: teach me
9 Zoe: Draw my own face, and be nice to it
- Maren: I’d love to see how it looks back at you.
19 Caleb: One dinner with the phone in another room
- Amina: What did you have?
- Caleb: No idea what it’s called, since I couldn’t look it up. It was great.
`
