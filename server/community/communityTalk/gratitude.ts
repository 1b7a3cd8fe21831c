/**
 * Supplies the thankful posts and their answers as a single exported string, with no logic of its
 * own. The order of lines is the order of each conversation: a question comes first, the answer
 * follows, and the poster may speak again further down the same thread. The leading numbers run
 * from 4 to 23, neither sorted nor unique, so they can't serve as a key or as a position. A post
 * may stand without replies, as the one about forty people breathing in does, and the next
 * numbered line then follows directly.
 */
export const gratitude = `
21 Maren: I’m new here, and a little shy about it. Today I’m thankful for the woman at the post office who remembered my name. It is such a small thing, and I carried it home like a warm bread.
- Ruth: Welcome, dear. You’ll find plenty of small things here.
- Amina: And plenty of warm bread!
- Maren: Thank you, Ruth! Thank you, Amina!
7 Eli: First light. Flat water. Coffee still hot.
19 Amina: Thankful for a neighbor who “accidentally” bought too much flour. There’s a loaf on her doorstep now. This could go on forever.
- Lucia: May it go on forever!!
4 Sam: room 12 slept through the night. so did room 14. i have had a whole tea while it was hot
- Omar: A hot tea on a night shift, that’s a holiday.
- Nadia: Thank you for being awake for them.
18 Walter: Biscuit found a glove on our walk and carried it all the way home, very proud. It wasn’t ours. We have hung it on the fence, where its owner can see it. Walter
- Zoe: i need to draw this dog
- Walter: He would hold still for cheese. Walter
- Ruth: Walter, you two have made my morning.
22 Grace: my roommate left the light on for me. is that a small thing? it didn’t feel small
- Elena: It’s one of the big ones that dress up as small.
13 Mateo: 31 days in a row with one good thing written down. Today’s, number 31: clean socks.
20 Ruth: The first tomato. It would have been his year for tomatoes. I ate it standing up in the garden, with salt, the way he did.
- Maren: Oh, Ruth. Thank you for letting us stand there with you.
- Henry: With salt. That’s the only way.
- Freya: He’d have been pleased.
- Ruth: He would have said it needed one more day. He always did.
17 Freya: The heating works again. Not too bad.
- Caleb: That’s practically fireworks from you, Freya.
23 Elena: The twins fell asleep on either side of me like two brackets. I was the word in between.
- Lucia: I’m crying on the bus!
- Dev: this is the best use of brackets i’ve seen all week
12 Dev: grateful for whoever wrote “you’re allowed to restart” on the whiteboard at work. they meant the server. i took it personally
8 Theo: Fog in the valley. Sun on top. Nobody else up there.
- Eli: Good morning to have.
21 Jonah: Thankful that my date laughed at the fire drill story, and not at me. There’s a difference. I checked. Sorry, long post for a short sentence.
- Ivy: THE fire drill story?? tell us 😄
- Jonah: It involves a llama. I’ve already said too much.
16 Ivy: someone in my lecture asked if the seat next to me was free 🥹 we had noodles after. NOODLES
- Robin: I remember my first noodles away from home. So glad for you.
- Grace: how did you start talking?
- Ivy: i said “i like your pencil case” and then wanted to die, but it worked??
10 Lucia: Choir practice! Forty people breathing in at the same time! There’s nothing like that second before the first note!
19 Robin: The heron is back at the bridge. I nearly missed the bus to look at it. No: I did miss the bus. It was worth it.
- Theo: Always miss the bus for a heron.
- Maren: Thank you for telling us, Robin. I’ll look up more tomorrow.
20 Henry: Dad knew who I was for a whole afternoon. We talked about the old Ford. I’m keeping that afternoon.
- Ruth: Keep it somewhere safe.
- Omar: What color was the Ford?
- Henry: Green. He was very firm about that.
9 Connor: Bought coffee. Didn’t buy anything else. Two years ago that was a dream.
- Mateo: How many days is that?
- Connor: 761.
- Mateo: SEVEN HUNDRED AND SIXTY-ONE.
18 Omar: My daughter called to ask how I make the lentils. She could have looked it up.
22 Nadia: Thankful for the cashier who said “take your time” when my hands shook. Three words, and my heart went from a hundred and thirty to just a bit fast.
- Sam: some people do emergency care without knowing it
21 Caleb: Left the phone in the car by mistake. Sat in the park. There were so many dogs. Have there always been so many dogs?
- Walter: Yes. Walter
14 Zoe: made a very ugly drawing today and liked making it. that’s the whole post
- Elena: Frame it.
7 Maren: The snow was so quiet this morning that I opened the door just to listen to it. I thought of all of you who don’t sleep, and wished you some of it.
- Sam: got some. thank you
20 Amina: My sourdough survived three weeks of me being too sad to feed it. If that’s not a love story, I don’t know what is.
- Jonah: I’d like to be loved like that by anyone, including a jar.
- Amina: I’ll send you a spoonful of it.
11 Freya: Finished the gray sweater. One sleeve is longer. So is one of my arms, as it turns out.
19 Mateo: A stranger paid for my bus when my card failed. $2.80. I’ve now paid for four other people. Current balance: very good.
- Ruth: That’s the kind of interest I like.
22 Grace: it rained on my window and i had nowhere to be
6 Eli: Dolphins. Two. That’s all.
- Lucia: That’s ALL??
- Eli: One was small.
17 Henry: The nurse brought Dad’s pills and a muffin for me. “You count, too,” she said.
- Sam: you do
- Nadia: She’s right, Henry.
21 Ruth: My neighbor’s girl asked if she could help me plant garlic. We put in forty cloves, and she gave each of them a name. I’ll have to eat Kevin in July.
- Zoe: NOT KEVIN
- Dev: kevin had a good run
- Amina: Kevin will be honored in a soup.
18 Robin: I said what I wanted for dinner instead of “I don’t mind”. We had soup. It was exactly what I wanted.
- Omar: That’s a bigger sentence than it looks.
`
