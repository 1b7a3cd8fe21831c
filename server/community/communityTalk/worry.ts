/**
 * Gathers posts about worrying, with the replies that answer or tease them, into one exported
 * string. Threads can hold a small course of events: advice for the exams is given first, and the
 * poster then reports one page and the walk. In the symptom thread the advice names Thursday, and
 * the update below refers back to it. Sorting or shuffling replies would put results before their
 * causes.
 */
export const worry = `
8 Nadia: What I tell myself in the elevator: this is unpleasant, it isn’t dangerous, it has an end. Then I read the inspection date on the wall. It’s a good elevator.
- Jonah: I read the inspection date, too, but for the other reason.
- Nadia: Next time read it my way.
20 Jonah: I’ve made a list of everything that could go wrong on the trip. It’s very thorough. Nothing on it happened. What did happen: I left the list at home. Sorry, long story.
- Omar: How was the trip?
- Jonah: Annoyingly lovely.
14 Grace: does anyone else practice ordering coffee in their head?
- Ivy: every. single. time
- Dev: i have unit tests for it
- Nadia: Yes. And it still came out as “you too” when she said enjoy.
- Grace: i feel so much less weird, thank you
19 Robin: I worried all day about a call, and it took four minutes. I’d like the other nine hours back.
- Samuel: What did you hope the nine hours would do for you?
- Robin: Oh. Keep me safe, I think.
10 Hannah: Worry is a smoke detector. It is loud, it is useful, and it has no idea what toast is.
- Amina: I’m in this picture, and so is the toast.
- Maren: I’ve told this to three people already, Hannah!
21 Ivy: exams next week and my stomach is a washing machine 🌀 any tips that aren’t “just relax”
- Yuki: One page. A walk. One page.
- Elena: When I’m afraid, I write the worst sentence down first. After that, they can only get better.
- Ivy: did one page. and the walk. ok. OK.
23 Caleb: Looked up a symptom at eleven at night. I now have everything. How’s your evening?
- Sam: nurse here. close the tab. if it still bothers you on thursday, call your doctor
- Caleb: Closed. Thank you. Thursday update: it was the new pillow.
17 Connor: When it gets loud in my head, I say out loud what I see. Lamp. Cup. Shoes. It’s hard to panic in front of a lamp.
9 Mateo: Things I worried about in March: 26. Things that came true: 2. Things I could deal with: 2.
- Dev: that’s a very good error rate
- Theo: Nice numbers.
18 Zoe: gave my worry a face. it looks like a wet owl. hard to be angry with it now
- Robin: Does it have a name?
- Zoe: harold
- Walter: We had a Harold. Also an owl of a man. Walter
12 Lucia: Stage fright! Every time! Thirty years! And every time I think this time it will kill me, and then I sing!
- Nadia: “And then I sing.” I’m taking this with me.
20 Henry: I worry when the phone rings, and I worry when it doesn’t.
- Ruth: I remember that. It does get softer.
- Omar: Call me on the days it doesn’t, Henry. I’ll tell you about my lentils.
16 Elena: Today I let the twins climb one branch higher than my heart wanted to. They are fine. My heart is up there still, looking at the view.
22 Dev: is it anxiety or is it my third cold brew. investigating
- Sam: it’s the cold brew
- Dev: ticket closed
`
