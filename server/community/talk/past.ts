/**
 * What was said before the app was opened. A line with two numbers begins a conversation: so many days ago, at that
 * hour. `*` is the service itself.
 */
export const withCoach = `
27 9
*: <b>Welcome to your chat with Noa.</b> Only you and your care team can read it. Noa answers on weekdays, mostly within a few hours.
Noa: Hello Robin, I’m Noa. Good to meet you. What made you write down that you’d like a coach?
Robin: Hi Noa. I’m not sure. I’m tired in a way that sleep doesn’t mend.
Noa: That’s a good sentence to start with. When were you last not tired in that way?
Robin: In spring maybe. I used to walk to work along the river.
Noa: And now?
Robin: Now I take the bus, because I leave too late.
Noa: Then we have something to be curious about. No plan yet. Just look at your mornings this week, as if they were somebody else’s. Would that be all right?
Robin: I can do that.
24 8
Robin: I’ve looked. I read the news in bed for half an hour. Every day.
Noa: Thank you for being so honest. How do you feel when you put the phone down?
Robin: Heavier than when I picked it up.
Noa: What could lie on your nightstand in its place?
Robin: There’s a book about birds that my father gave me.
Noa: Birds sound better than news. Three mornings, one page each. What day do you begin?
Robin: Tomorrow.
20 12
Noa: How are the birds?
Robin: I’m at the heron. Two of three mornings.
Robin: On the third I slept through.
Noa: Two of three is what a good week looks like. What was different on those two?
Robin: I had put the charger in the kitchen.
Noa: That is clever, and it was your idea. Keep the charger there. Would you like to add the river, once?
Robin: One stop. I could get off the bus one stop earlier.
16 17
*: Noa has chosen something for you: {{link id=1}}Rain on the lake{{/link}}. It takes two minutes, and there is nothing to do in it.
Noa: This one is for evenings on which your head is loud. Tell me if it’s nonsense for you.
Robin: I thought it would be. I watched it twice.
Noa: Ha. What did you notice?
Robin: That my shoulders live next to my ears.
Noa: Most shoulders do. Where are they now?
13 9
Robin: I got off one stop early today. It was raining.
Noa: You walked in the rain!
Robin: There was a heron. I’m not making this up.
Noa: I believe every word. Whom have you told?
Robin: You.
Noa: I’m honored. Who else might like a heron?
Robin: My father.
9 18
Noa: Did the heron reach your father?
Robin: I called him on Sunday. We talked for an hour. Mostly about herons, but still.
Noa: “But still” carries a lot there. How was it to hang up?
Robin: Quiet. In a good way.
6 8
Robin: This week is bad. Two people are ill at the shop and I do everything.
Noa: That is a lot for one pair of shoulders. What can be left undone this week, without harm?
Robin: The window display. Nobody will die of an old window display.
Noa: Wonderful. And one thing that you won’t leave undone, for yourself?
Robin: The bird page.
2 9
Noa: Good morning, Robin. How did the walk go yesterday?
Robin: I only made it to the corner.
Robin: But I went.
Noa: You went. That is the part that counts. What was the corner like?
`

export const withTherapist = `
18 10
Ines: Good morning. You can write to me here between our sessions. I read it in the evening, and what needs more time we take into the next session.
Robin: Thank you. Does it have to be important?
Ines: No. Things often turn out to be important only later.
12 19
Robin: You asked me to note when the tightness comes. It comes on Sundays at about five.
Ines: That is precise. What happens on Sundays at five?
Robin: Nothing. It gets dark, and Monday is near.
Ines: So it comes in an hour in which nothing happens. Let us look at that nothing together on Thursday.
5 20
Robin: It was smaller this Sunday. I had soup on the stove.
Ines: Something warm, and something to stir. Please write down what you told yourself while you stirred, if you still know it.
Robin: “I am making soup.” That was all.
Ines: That is a very good thought to have.
`

export const sundayWalkers = `
25 11
Robin: Hello everybody. I thought we could tell each other when we have been outside. That’s all. No steps, no speed.
Maren: What a kind idea, Robin, thank you for asking me in. I have been to the mailbox and back, and I stood there for a while and listened to the neighbor’s wind chimes.
Theo: Up at six. Fog.
Amina: I walked to the bakery to buy bread although I have three loaves at home. I regret nothing.
Sam: does the parking lot after a night shift count
Robin: It counts double.
18 10
Ruth: The first snowdrops are out behind the shed. I went to say good morning to them.
Maren: Oh Ruth, please say good morning from me, too.
Theo: Snow up here still. Fox tracks.
Sam: i saw a fox too. she looked at me like i was the strange one
Amina: At that hour you probably were 🦊
11 12
Robin: I got off the bus one stop early and there was a heron.
Ruth: They stand there as if they had all the time in the world. Perhaps they have.
Theo: Good bird.
Amina: I’m bringing you bread in the shape of a heron one day. It will look like a duck. Please don’t say anything.
4 15
Maren: It has been a slow week here. I only walked around the house, but I did it every day, and on Thursday the sun came out exactly when I turned the corner.
Ruth: Around the house is a fine walk, dear. I know every stone of mine.
Sam: slept until three, then went out for the last ten minutes of light. ten good minutes
Robin: That’s lovely, Sam.
1 9
Amina: Who goes out today? I need somebody to be jealous of.
Theo: Already back. Two clouds, one of them good.
`

export const nightOwls = `
22 2
Sam: welcome to the group for people who know what the ceiling looks like
Nadia: Hello. I’m here since my panic attacks like to come at two in the morning. What helps me is cold water on the wrists, then naming five things I can see.
Elena: The moon is a night light somebody forgot to switch off.
Jonah: hi, sorry, is it ok if I only read for now? (sorry for the long message)
Connor: Reading is fine. So is saying nothing. Good to have you here.
15 3
Ivy: can’t sleep, first exam tomorrow 😬😬
Connor: You’ve done what you could. Now lie down. Resting with open eyes is rest, too.
Nadia: Breathe out for longer than you breathe in. Four in, six out. It works even when one doesn’t believe in it.
Ivy: ok doing it now
Ivy: I passed!! I slept three hours and I passed!!
Sam: proud of you. from aisle four of the night pharmacy
8 1
Elena: Twins asleep. House breathing. I’m folding very small socks.
Jonah: this is the most peaceful thing I’ve read all week, and I read a lot, mostly terrible things, about which I will spare you
Robin: I put my charger in the kitchen. It’s a strange feeling to wake up and only have a lamp.
Connor: Strange is good. Keep going.
2 2
Sam: quiet night. one customer. he wanted to talk, not to buy anything
Nadia: I hope somebody talks to you as well, Sam.
Sam: you lot do
`
