/**
 * Holds a stretch of community conversation about body and mood as one plain string. A line that
 * opens with a number, a name and a colon starts a post; a line that opens with a hyphen, a name
 * and a colon answers the post above it. A reply carries no pointer to its post, so position alone
 * ties them together. Moving a post without its replies would hand them to whichever post then
 * stands above.
 */
export const bodyAndMind = `
7 Mateo: Week 1 of running. 1.4 kilometers, 3 breaks, 1 dog that overtook me twice.
- Walter: That may have been Biscuit. Walter
- Theo: Good start.
18 Amina: I cooked something green and I liked it. Witnesses were present.
12 Priya: Many people ask me why they are so tired when they are sad. Feeling is work, and the body pays for it. A nap is not laziness; it is a salary.
- Dev: i’d like to speak to payroll
- Maren: Thank you, Priya. I’ve written this down.
19 Freya: The doctor says my knee wants stairs. My knee has said nothing of the kind.
- Yuki: Try three. Rest. Try three more.
- Freya: It grumbled. We did six.
8 Theo: Cold air is the best coffee.
- Sam: coffee is the best coffee
20 Ivy: does anyone have a recipe with max 4 things in it? i own one pot 🍝
- Amina: Pasta, a tin of tomatoes, butter, half an onion. Leave the onion whole. Walk away for forty minutes.
- Ivy: i made it. i MADE it. my whole floor came to see what smelled like that
- Amina: This is my proudest day.
6 Yuki: Three things for a tired morning. Light. Water. One song.
- Lucia: Which song?? This matters!
- Yuki: The one you’d be embarrassed about.
21 Henry: I noticed that I eat standing up since Dad moved in. Tonight I sat down, and he sat down as well. It seems he’d only been waiting for me.
- Ruth: Oh, Henry.
17 Connor: Swapped the bar on Fridays for the climbing wall. My arms hate me. The rest of me doesn’t.
- Marcus: That’s a trade every coach would sign. Proud of you, Connor!
13 Dev: stood up from my desk once an hour for a week. bug report: back pain not reproducible
9 Nadia: For whoever needs it: a fast heart after the stairs is the same fast heart as in panic. I climb stairs on purpose now, so that we get to know each other.
- Jonah: I’d like to be introduced, but slowly.
- Nadia: One floor. I’ll wait at the top.
19 Robin: Half an hour along the river after work. I left with a headache and came home with a feather.
- Ruth: A very good exchange.
16 Grace: is it normal that i’m hungry after crying?
- Omar: Very normal. Have you eaten?
- Grace: toast. two
- Omar: Good.
8 Marcus: Monday! You don’t have to win the week. Just put your shoes on, and let’s see who shows up.
- Caleb: I’ve put my shoes on. I’m on the sofa, but I’m wearing shoes.
- Marcus: First quarter, and you’re on the field!
20 Lucia: I danced while the rice was boiling! Burnt the rice! No regrets!
11 Walter: The doctor told me to walk half an hour a day. Biscuit told me it’s an hour. I listen to the one who comes along. Walter
- Mateo: Biscuit is my new coach.
18 Zoe: my shoulders live next to my ears. today i showed them their old home
- Dev: did they unpack
22 Elena: A bath with the door locked. Outside, a small voice asked whether fish have knees. I let the question float.
- Freya: Well, do they?
7 Mateo: Week 9. 5 kilometers, 0 breaks. The dog is now behind me.
- Theo: Great.
- Marcus: From one point four to FIVE! What a season!
- Walter: He lets you win. Walter
12 Ruth: An hour of weeding. My hands hurt, and my head has stopped.
`
