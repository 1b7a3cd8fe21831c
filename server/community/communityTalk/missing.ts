/**
 * Keeps the posts about people who are missed, each with at least one reply, in one string
 * constant. Whoever wrote a post often comes back in its thread, so the same name can stand on the
 * numbered line and again behind a hyphen. The longest thread, the one about three years, has four
 * replies: a greeting, a question, the poster’s answer with a name, and a drawing made for that
 * name. Its last reply makes sense only after the answer, so these lines have to keep their order.
 */
export const missing = `
18 Ruth: I still buy two pears on Saturdays. This week I gave the second one to the boy who carries the crates. He said it was the best pear of his life.
- Maren: I’ll think of that boy when I eat mine.
- Henry: He’ll look out for you next Saturday.
- Ruth: He did!
21 Elena: The first of September, and nobody to share the photo with who’d know that she has his chin.
- Omar: Tell us about the chin.
- Elena: It has a small valley in it, where he kept his stubbornness.
7 Eli: Some names I say out loud when I pass the lighthouse. Nobody hears. Feels right.
- Ruth: It is right.
20 Henry: Is it possible to miss somebody who sits next to you and watches the ball game?
- Priya: It is. There is a word for it: ambiguous loss. It is real, and it deserves kindness.
- Omar: I missed my mother for five years before she died. You’re not doing it wrong.
- Henry: Thank you. Both of you. I’ve read this several times.
12 Grace: i miss my grandma’s voicemails. she always said who it was. “this is grandma.” yes grandma
- Ivy: 😭💛
- Walter: I do that as well. I’ll go on doing it. Walter
19 Walter: Three years today. Biscuit was her idea. I was against it. She was right about most things, and she let me find out by myself. Walter
- Ruth: Thinking of the two of you today, and of her.
- Lucia: What was her name, Walter?
- Walter: Margaret. Thank you for asking. Walter
- Zoe: i drew biscuit with a very big sky. it’s for margaret
23 Connor: You can miss people who weren’t good for you. I miss a whole bar full of them.
- Nadia: And you’re still here with us.
- Connor: And I’m still here.
16 Maren: I wore my mother’s cardigan to the library today. It still has her way of hanging from the shoulders. Somebody said it suited me, and I said, “Thank you, it’s hers.” I didn’t say was.
- Freya: If it ever needs mending, I’d be glad to.
9 Theo: Hiked his favorite trail. Took the picture he always took. It’s blurred. So were his.
- Eli: Good.
20 Amina: I tried to make my aunt’s bread again. She never wrote anything down, only “until it feels like your earlobe”. Today it felt like my earlobe.
- Omar: That’s her, then.
- Sam: i’m standing in the break room touching my ear and crying a bit
17 Robin: My father gave me a book about birds. I’m at the owl now. I’d like to tell him that they really do turn their heads that far.
- Theo: Tell him anyway.
22 Freya: The chair is still by the window. I sat in it tonight. It’s a good chair.
- Ruth: I sat in mine after a year. Well done, Freya.
`
