/*
 * Fills the journal of a member with written thoughts from the past weeks. Small builders turn
 * plain sentences into the recordings and tags that each kind of thought needs, and the list calls
 * them once, when the module loads. addFirstThoughts then walks the list from old to new, gives
 * each entry a date and a name, and stores the thought, its recordings and their tags in that
 * order, because each step needs the id from the one before.
 */
import type { RecordingTag, ThoughtType } from '../../www/js/clientservices/thoughts/thought.ts'
import { markedText } from './markedText.ts'
import { keepRecording, keepThought, setTags } from './records.ts'

interface Recording {
  /**
   * Must differ within a thought: keepRecording holds one recording a type, and a second would
   * overwrite the first.
   */
  type: string
  /**
   * Left out where the tags say it all; it is then stored as an empty text.
   */
  notes?: string
  tags?: RecordingTag[]
}

interface FirstThought {
  thoughtType: ThoughtType
  /** The name of its kind with a number, unless the member has given it one. */
  title?: string
  recordings: Recording[]
}

/**
 * Needed for each kind that has an entry without a title. A kind that is missing here would be
 * named 'undefined 1'.
 */
const KINDS: Partial<Record<ThoughtType, string>> = {
  BASIC: 'Thought record',
  TRAPS: 'Thinking traps',
  REFRAME: 'Reframe',
  POSITIVITY: 'Positivity journal',
  GRATITUDE: 'Gratitude journal',
  JOURNAL: 'Journal',
  BLAME: 'Sharing the blame',
  EVIDENCE: 'Weighing a thought',
  BELIEFS: 'Core beliefs',
}

/**
 * Takes the kind first and the text later, so that the three journals below differ in nothing but
 * their thoughtType.
 */
const entry =
  (thoughtType: ThoughtType) =>
  (notes: string, title?: string): FirstThought => ({
    thoughtType,
    title,
    recordings: [{ type: 'journal', notes }],
  })
const journal = entry('JOURNAL')
const gratitude = entry('GRATITUDE')
const positivity = entry('POSITIVITY')

/** What speaks for a thought, and what against it. */
const evidence = (pro: string, contra: string): RecordingTag[] => [
  { tagString: pro, tagTypeString: 'positive', tagTime: 0 },
  { tagString: contra, tagTypeString: 'negative', tagTime: 0 },
]

/**
 * The tags hang on the feelings, the last of the three recordings. Without them the field is
 * undefined, and addFirstThoughts skips setTags.
 */
function basic(event: string, thoughts: string, feelings: string, tags?: RecordingTag[], title?: string) {
  const recordings = [
    { type: 'event', notes: event },
    { type: 'thoughts', notes: thoughts },
    { type: 'feelings', notes: feelings, tags },
  ]
  // Checks the shape but keeps 'BASIC' as a literal type; as a plain string it would not fit into
  // the list of FirstThought.
  return { thoughtType: 'BASIC', title, recordings } satisfies FirstThought
}

/** With an answer to each trap, in the order in which they appear. */
function traps(text: string, ways: string[], title?: string) {
  // Places count words from 0. In the text about the bus, five words come before the first
  // passage, which has ten: tagTime 5, tagSpan 10. After 'because' the second begins at 16, with a
  // span of 5.
  const { notes, traps } = markedText(text)
  // One answer for each trap name, not for each marked passage: 'Before Friday' marks two passages
  // with three names, and so has three answers. All have tagTime 0, so only their place in the
  // array gives the order.
  const answers = ways.map((tagString) => ({ tagString, tagTypeString: 'negative' as const, tagTime: 0 }))
  const recordings = [
    { type: 'thought', notes, tags: traps },
    { type: 'pattern', tags: answers },
  ]
  return { thoughtType: 'TRAPS', title, recordings } satisfies FirstThought
}

function reframe(text: string, title?: string) {
  // The new text keeps the old words and puts the kinder ones behind them, so places drift apart.
  // In 'Before the appointment' the first trap is at 4 with 7 words in both texts, and its 6
  // kinder words begin at 11. The second trap is then at 12 in notes, but at 18 in reframed.
  const { notes, traps, reframed, analysis } = markedText(text)
  const recordings = [
    { type: 'thought', notes, tags: traps },
    { type: 'analysis', notes: reframed, tags: analysis },
  ]
  return { thoughtType: 'REFRAME', title, recordings } satisfies FirstThought
}

/** Factors with their shares in per cent. */
function blame(event: string, factors: Record<string, number>, title?: string) {
  // Here tagTime is the rank of a factor and tagSpan its share: for the cabin key, the owner who
  // did not answer gets 2 and 20. The shares of an entry add up to 100, which nothing here checks.
  const tags = Object.entries(factors).map(([tagString, tagSpan], tagTime) => ({
    tagString,
    tagTypeString: 'negative' as const,
    tagTime,
    tagSpan,
  }))
  return {
    thoughtType: 'BLAME',
    title,
    recordings: [{ type: 'event', notes: event, tags }],
  } satisfies FirstThought
}

/** An answer to each of the five questions: a note for a yes, nothing for a no. */
function weighed(thought: string, answers: (string | undefined)[], title?: string) {
  // The index is the number of the question, so a no must hold its place as undefined. In the
  // first such thought, places 0 and 3 are negative tags without a text, and 1, 2 and 4 are
  // positive.
  const tags = answers.map((tagString, tagTime) => ({
    tagString,
    tagTypeString: tagString === undefined ? ('negative' as const) : ('positive' as const),
    tagTime,
    tagSpan: 1,
  }))
  const recordings = [{ type: 'thought', notes: thought, tags }]
  return { thoughtType: 'EVIDENCE', title, recordings } satisfies FirstThought
}

function beliefs(thought: string, chain: string[], pro: string, contra: string, title?: string) {
  // Each belief lies one step below the one before, and tagTime is its depth: 0, 1 and 2 for the
  // spare ticket.
  const tags = chain.map((tagString, tagTime) => ({
    tagString,
    tagTypeString: 'negative' as const,
    tagTime,
    tagSpan: 1,
  }))
  // Two recordings, since both tags from evidence have tagTime 0, like the first link of the
  // chain, and each recording has just one list of tags.
  const recordings = [
    { type: 'thought', notes: thought, tags },
    { type: 'evidence', tags: evidence(pro, contra) },
  ]
  return { thoughtType: 'BELIEFS', title, recordings } satisfies FirstThought
}

/** Seven weeks, the oldest first. */
// prettier-ignore
const firstThoughts: FirstThought[] = [
  journal('Trying this out because Noa said writing might help. No idea what to put here. I am tired and it is only Tuesday.'),
  basic('My manager wrote "Can we talk tomorrow?" at ten to six and then went offline.', 'I did something wrong. She found out about the invoice.', 'Hot face, stomach in a knot. Scared, mostly. Could not eat dinner.'),
  journal('Awake at four again. The bin lorry, then the birds, then me going through every sentence I said at lunch. I wish my head had a switch.', 'Four in the morning'),
  gratitude('The woman in the bakery remembered that I take the dark loaf. And it was still warm.'),
  reframe('She did not answer my message. {She is angry with me|mind_reading|She may just be busy} and {I always ruin my friendships|overgeneralizing,judging|I have had friends for fifteen years} so I should stop bothering her.', 'Lena and the message'),
  positivity('Finished the tax thing. It took forty minutes. I had been afraid of it for six weeks.'),
  journal('Mum rang. She asked if I was eating properly, and I said yes while holding a bag of crisps. We both laughed. It was the first time this week.'),
  blame('I forgot to pick up the key, so the four of us stood outside the cabin in the rain for an hour.', { 'My fault': 40, 'Nobody had written down who fetches it': 30, 'The owner did not answer his phone': 20, 'I had slept four hours': 10 }, 'The cabin key'),
  gratitude('Clean sheets. A whole evening without plans. That my knee held out on the stairs.'),
  traps('The presentation is on Friday. {I will forget everything|fortune_telling} and {everyone will see that I am a fraud|mind_reading,catastrophizing} like last time.', ['I cannot see Friday from here. I can practise twice.', 'Most of them will be thinking about their own slides.', 'The worst that can really happen is a pause. Pauses are allowed.'], 'Before Friday'),
  journal('Friday happened. I lost my thread once, looked at my notes, found it again. Somebody asked a good question and I knew the answer. Walked home the long way.'),
  positivity('I said no to the extra shift. My voice shook a bit, but I said it.'),
  weighed('Nobody at work would notice if I left.', [undefined, 'Sam asked twice when I would be back from holiday.', 'I would tell a friend that people are shy about saying such things.', undefined, 'On a good day I would laugh about it.']),
  journal('Rain all day. Did the dishes, did nothing else, and for once did not hate myself for it.'),
  gratitude('My sister, who sends pictures of her cat with no comment whatsoever.'),
  basic('Two people laughed when I walked into the kitchen.', 'They were laughing about me.', 'Small. About twelve years old. Wanted to turn round and go home.', evidence('They stopped when I came in.', 'Tom showed me the video afterwards. It was a goat on a trampoline.'), 'The kitchen'),
  journal('I keep thinking about what Ines said: that I talk to myself in a voice I would never use on anybody else. Tried to notice it today. I counted eleven times before noon and then stopped counting.', 'The voice'),
  reframe('I ate the whole packet again. {I have no self-control at all|black_and_white|I had a hard day and wanted comfort} and {this week is ruined|catastrophizing|tomorrow is still whole}'),
  gratitude('Sun on the kitchen floor at half past eight. Sat down in it like a cat.'),
  beliefs('They only invited me because they had a spare ticket.', ['People put up with me.', 'If I am not useful, nobody has a reason to stay.', 'I am not worth much by myself.'], 'At school I was picked last, nearly every time.', 'Lena drove two hours when I was ill, and all I did was sleep. Dad says he misses my voice, not my help.', 'The spare ticket'),
  journal('Argued with my sister about Christmas. In June. We are a special family.'),
  positivity('Swam twenty lengths. Slowly, next to a man of about eighty who was faster.'),
  traps('I missed the bus and {now the whole day is going to be a disaster|catastrophizing,fortune_telling} because {I never get anything right|overgeneralizing}', ['There is another one in twelve minutes.', 'I have missed buses before, and remember none of those days.', 'I got up, I got dressed, I made the good coffee.']),
  journal('Slept seven hours. Writing it down so that I can prove it later.', 'Seven hours'),
  gratitude('The river path. The same heron on the same stone.'),
  blame('The dinner for Dad went wrong: the roast was raw in the middle and we ate at ten.', { 'My fault': 25, 'The oven, which lies about its temperature': 35, 'The recipe said two hours': 25, 'Dad came early and wanted to talk, which was nice': 15 }),
  basic('Saw on the internet that three people from my year have bought houses.', 'I have wasted my thirties.', 'Heavy in the chest. Envious, and then ashamed of being envious.', evidence('I rent, and my savings would buy a door.', 'I changed careers at thirty-one and like what I do now. Two of the three told me they never sleep.')),
  journal('Long walk with Noa’s questions in my pocket. Did not answer any of them. Still, the walk helped.'),
  weighed('If I ask for help, people will think that I am weak.', ['I thought less of nobody who has ever asked me.', 'Sam asked me for help with the forms, and I felt honoured.', 'I would carry the boxes before they finished the sentence.', undefined, 'Yesterday I would have said so. Today it sounds a bit silly.'], 'Asking for help'),
  positivity('Made soup from what was left in the fridge, and it was good. Had it twice.'),
  reframe('I snapped at Sam over the forms. {I am a terrible person|judging|I was tired and unfair for one minute} and {he will never talk to me again|fortune_telling|I can say sorry before lunch}', 'Sorry, Sam'),
  journal('Said sorry before lunch. He had already forgotten. He gave me half his cake.'),
  gratitude('Half a cake.'),
  journal('Nothing happened today and it was lovely. Read sixty pages on the balcony. The neighbour is learning the accordion; it could be worse, it could be the drums.'),
  reframe('My appointment is tomorrow. {I should be over this by now|extreme_words|Things take the time they take} and {talking about it only makes it worse|emotional_reasoning|I usually sleep better afterwards}', 'Before the appointment'),
  journal('Good talk with Ines. Cried a little, laughed more than I had thought. Bought myself a plant on the way home. Its name is Gerald.', 'Gerald'),
]

/** One every day or two, in the evening; the last one was yesterday. */
export function addFirstThoughts(memberId: number) {
  // Counts entries with a title as well: 'Four in the morning' is the second journal, so the next
  // one without a title becomes 'Journal 3'.
  const counts = new Map<ThoughtType, number>()
  firstThoughts.forEach(({ thoughtType, title, recordings }, index) => {
    const evening = new Date()
    // With 36 entries the first lies 49 days back (48.6 rounded up) and the last 2 (1.35 rounded
    // up). As the step is greater than 1, no two share a day, and sorting by createdAt gives the
    // order of the list.
    evening.setDate(evening.getDate() - Math.ceil((firstThoughts.length - index) * 1.35))
    // Spreads them between 18:00 and 22:59 in the server's time zone, the same on each run: index
    // 7 gives 20:59.
    evening.setHours(18 + (index % 5), (index * 17) % 60, 0, 0)
    const number = (counts.get(thoughtType) ?? 0) + 1
    counts.set(thoughtType, number)
    const name = title ?? `${KINDS[thoughtType]} ${number}`
    const id = keepThought(memberId, { title: name, thoughtType, createdAt: evening.getTime() })
    for (const { type, notes = '', tags } of recordings) {
      // A written text has no length in seconds, so its characters are counted: 12 for 'Half a
      // cake.', and 0 without notes.
      const recordingId = keepRecording(memberId, id, { type, notes, duration: notes.length })
      // The id is known only now. Each tag is copied rather than changed, because the list is
      // shared by all calls, and the next member's recordings have other ids.
      if (tags)
        setTags(
          memberId,
          recordingId,
          tags.map((tag) => ({ ...tag, recordingId })),
        )
    }
  })
}
