/**
 * One string that `tell` in `communities.ts` takes apart into posts, comments and likes. A line
 * break not followed by `- ` begins a new post, so neither a blank line nor a wrapped one may
 * stand between, and a line without its `name: ` makes `tell` throw. The hour also sets the
 * minute: 2 gives 2:34, as 2 * 17 is 34. The order runs from oldest to newest, and the last talk
 * falls on today, or a day earlier if that time is not yet two hours past. Whom `castId` does not
 * know is skipped, along with the answers if they open the talk.
 */
export const awake = `
2 Sam: good morning to everybody who hasn’t been to bed. the vending machine has given me two bars instead of one, so somebody up there is awake as well
- Elena: Share in spirit?
- Sam: snapped in half, yours is on the counter
3 Elena: The house makes its small noises, like someone who doesn’t want to wake me. I’d like to tell it: it’s all right, come and sit down.
- Maren: I’ll borrow this thought tonight. Thank you, Elena.
1 Jonah: My brain at one in the morning: “Remember that thing in seventh grade?” Yes. Thank you. We have covered it.
- Dev: it has excellent backups, sadly
- Grace: mine does this too?? i thought it was only me
- Jonah: There are at least three of us. We should rent a bus.
4 Nadia: What works for me at four: both feet on the cold floor for ten breaths, then socks. The socks are important.
- Freya: I know some socks.
- Nadia: Freya, please.
- Freya: What size?
23 Ivy: first night in the dorm without crying 🌙 going to try to sleep before i jinx it
- Ruth: Sleep well, Ivy.
5 Maren: I have been awake since three, and now the first bird has begun. I always think it must be a little embarrassed, to be the only one singing. But it sings.
2 Caleb: I’m here at two in the morning to tell you all to put your phones down. I’m aware.
- Sam: leading from the front
- Connor: Night, Caleb.
3 Henry: Dad walks at night. I walk with him. We have been to the kitchen four times, and each time it was a nice surprise for him.
- Omar: You’re a good son. Who walks with you?
- Henry: You lot, it seems.
0 Grace: does anybody else do the math? “if i fall asleep now i get 5 hours”
- Mateo: I used to. 4:52, 4:51… I turned the clock to the wall on day 1. Day 19 today.
- Grace: turned it. thank you
1 Zoe: drew the shadow of my plant. at night it’s a dragon
4 Eli: Wind from the east. Can’t sleep before wind. Never could.
- Ruth: What do you do with it?
- Eli: Make tea. Check the knots. Make tea.
2 Dev: uptime 19 hours. requesting graceful shutdown
- Amina: Warm milk, honey, a bit of toast. That’s the command.
- Dev: permission denied: no honey
3 Sam: a man on my ward can’t sleep without the window open a finger’s width. so tonight i went round and opened all of them a finger’s width. it’s very quiet now
- Elena: This is the most beautiful thing I’ve read this week.
- Nadia: I’ve just opened mine.
23 Connor: Nights used to be the hard part. Now they’re just long.
- Robin: That’s a good “just”.
1 Elena: I wrote tomorrow’s worries on a paper boat and put it in the sink. It’s still afloat. So am I.
5 Walter: At my age five o’clock is morning. Biscuit agrees. We wish those of you who are only now going to bed a good night. Walter
- Sam: good night walter. good night biscuit
0 Robin: I’ve put the charger into the kitchen and the bird book on the nightstand. Tonight: the owl. It seems fitting.
- Theo: Which one?
- Robin: The barred owl. It says “who cooks for you”.
- Amina: I DO.
2 Jonah: Is it a good idea to answer my landlord now? Asking for me.
- Connor: No.
- Omar: No, my friend.
- Sam: absolutely not. drafts folder
3 Freya: Awake. Knitting. The cat is on the wool. Not too bad.
4 Maren: If you are reading this because you can’t sleep: you don’t have to. Lying here and knowing of each other is also a kind of rest.
- Grace: thank you. i’m lying here
- Henry: Here as well.
- Ivy: here 🌙
1 Lucia: Rehearsed the whole concert in my head! Twice! With the applause! Now I’m wide awake!
- Freya: Skip the applause next time.
`
