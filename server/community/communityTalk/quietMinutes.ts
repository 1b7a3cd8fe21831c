/**
 * Collects short posts about breathing, resting and sitting still, with their answers, in one
 * exported string. Here no leading number occurs twice, yet they still follow no order: the first
 * three are 7, 19 and 13. Digits may also open the text itself, as in the last post, where 9 leads
 * the line and 10 is the first word after the colon. Only the digits before the name belong to the
 * start of a post.
 */
export const quietMinutes = `
7 Yuki: One breath before you open the door. In. Out. Now the door.
- Henry: I’ve tried it at Dad’s door. It makes a difference to both of us.
19 Nadia: The long breath works better for me when I count backwards. Forwards, I wonder where it will end.
- Jonah: That explains a lot about me and counting.
13 Caleb: Five minutes without the phone. I looked out of the window. A man was carrying a very large plant. I’ll never know more about it, and it’s fine.
- Zoe: i’ve drawn him. he’s happy now
6 Eli: Nets dry. Nobody about. Sat on the wall till the sun was up.
21 Elena: I do the body scan with the twins. Yesterday one of them reported that her knees are asleep “but my nose is still on the way”.
- Ivy: my nose is still on the way is how i feel every night 😴
- Robin: I thought of this in bed, and laughed so much that I had to begin again at the toes.
12 Dev: tried meditating. noticed 43 open processes. killed none. apparently that’s the point?
- Priya: That is exactly the point.
- Dev: great. weird. ok
18 Freya: Knitted a row for every breath. I’ve a very calm scarf.
15 Theo: Clouds today: a whale, then a longer whale, then rain.
- Grace: was the rain nice?
- Theo: Very.
20 Lucia: Humming! Has anybody tried humming on the way out? The whole chest buzzes like a cat!
- Freya: The cat confirms.
- Maren: I hummed while doing the dishes, and my neighbor hummed back through the wall.
8 Ruth: I sit with my tea until it’s cold enough to drink. It takes eleven minutes. For years I thought those were lost.
- Amina: I’m putting the kettle on right now.
23 Sam: muscle relaxation in the break room. fell asleep at “left hand”. woke up very relaxed on the left
- Connor: Do the right one tomorrow.
10 Omar: What is the quietest place you know? Mine is the garage, after I have switched off the engine, before I get out.
- Henry: The pharmacy, early.
- Grace: between the shelves in the library, third floor, maps
- Theo: Snow.
- Robin: The bus stop by the river, when the bus has just gone.
17 Connor: Rain sounds, lights off, ten minutes on the floor. My flatmate stepped over me like it was Tuesday. It was Tuesday.
16 Walter: I listen to Biscuit breathing. After a while I do it as slowly as he does. Nobody had to teach us. Walter
22 Grace: i did the three minute one three times. is that nine minutes or cheating?
- Yuki: Nine minutes. No cheating. Well done.
9 Mateo: 10 minutes of sitting still. Heart rate 58. I’m told one shouldn’t measure it. 58, though.
`
