/**
 * Provides sayings that people pass on, and what others answer, as one string. Many posts
 * introduce a quotation with a second colon, so the name ends at the first colon of a line and the
 * rest, further colons included, is text. In the post about the weather, cutting at the last colon
 * would lose “My husband used to say” and leave only the quotation with its remark.
 */
export const wordsToKeep = `
20 Elena: “You may put it down for a while. It will still be yours when you come back.” I said this to one of the twins about a suitcase, and then I had to sit down.
- Maren: I’ll put mine down, too, I think. Just for this evening.
- Robin: That’s going on my wall.
9 Samuel: What would you have to stop saying to yourself, if a child were listening?
- Jonah: Most of it.
- Samuel: Then begin with most of it.
18 Ruth: My husband used to say: “It’s only weather.” About everything. Taxes, too.
- Eli: Wise man.
7 Eli: You can’t hurry a tide.
21 Omar: My grandmother, when somebody was angry: “He is carrying something. Move the chairs out of his way.”
- Nadia: I needed that today at work.
- Amina: I’d have liked to cook with your grandmother.
15 Zoe: “done is a kind of beautiful” (on the wall of our studio, under a very crooked clock)
8 Connor: The only day I have to get right is this one. The others are none of my business.
- Henry: I’m borrowing that.
- Connor: It’s not mine. Somebody lent it to me as well.
22 Grace: “you don’t have to be interesting to be loved”. i read it on a bench. who writes that on a bench?
- Ivy: someone who sat there and needed it 💛
- Ruth: Someone very interesting.
19 Henry: From the hospice nurse: “You can do everything right and still be sad.” It took a stone out of my shoe.
13 Dev: “it works on my machine” but about therapy
- Hannah: I’ll allow it.
20 Maren: I found a card from my mother in an old cookbook. On it stood only: “More butter. And call me.” I made it with more butter. I said her name aloud while it was in the oven.
- Amina: More butter is always love.
- Elena: This is a whole poem, Maren.
10 Theo: The mountain doesn’t care. I find that restful.
23 Jonah: My aunt on worrying: “Why suffer twice?” I’m more of a six times person, but I’m working my way down.
- Caleb: Where are you now?
- Jonah: A solid four.
17 Lucia: Our conductor: “If you get lost, keep breathing, somebody will come past with the melody!” Isn’t that EVERYTHING?
- Omar: It is.
- Nadia: I said this to myself on the subway, and somebody did come past. With an accordion. Still.
12 Freya: “It’ll do.” My father’s highest praise. I say it to myself in the mirror now.
18 Walter: On a bench by the lake: “Sit down, you’ve walked far enough.” Biscuit and I did as we were told. Walter
9 Daniel: A word that I like in Spanish: “madrugada”. The hours between midnight and dawn. It is easier to be awake in something that has a name.
- Sam: i work in a madrugada. thank you, that’s going on my badge
- Elena: What a beautiful house for an hour.
21 Robin: A coach asked me: “What if it’s allowed to be easy?” I have been suspicious of that question for two weeks. It’s winning.
`
