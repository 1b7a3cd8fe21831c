/*
 * Keeps one table of therapists and reads it twice, by position. `therapists` takes the first nine
 * columns and makes Person objects, which join the rest of the cast and get accounts, roles and
 * pictures there. `introductions` takes the name and the last five columns, the words with which
 * somebody presents themselves. The two results are tied together by the first name alone. Only
 * types are imported, so people.ts can load this list without a circle at run time.
 */
import type { Gender, Person } from './people.ts'
import type { Look } from './portrait.ts'

/**
 * The spreads only group the columns for the reader: the type is one flat tuple of 5 + 4 + 5 = 14
 * places, and the two readers below count on this order. The compiler notices a missing column,
 * but not two swapped neighbors of the same type, such as hairColor and top or specialties and
 * languages. A new column in the first two groups also moves the place at which the words begin.
 */
type Row = [
  ...[name: string, gender: Gender, age: number, city: string, title: string],
  ...[skin: number, hair: Look['hair'], hairColor: number, top: number],
  ...[statement: string, specialties: string, languages: string, orientations: string, fees: string],
]

/**
 * These titles end up in the practitioners table by way of `work.title`. People.ts writes the same
 * four out in full for its own therapists, so a new wording has to be made in both places if they
 * are to stay alike.
 */
const PSYCHOLOGIST = 'Clinical psychologist'
const FAMILY = 'Licensed marriage and family therapist'
const SOCIAL = 'Licensed clinical social worker'
const COUNSELOR = 'Licensed professional counselor'

/**
 * Parts of the orientations column, which is one string with a comma and a space between its
 * entries: CBT and ACT together read 'Cognitive behavioral therapy, Acceptance and commitment
 * therapy'. Specialties and languages are written in the same way, so an entry with a comma of its
 * own would look like two.
 */
const CBT = 'Cognitive behavioral therapy'
const ACT = 'Acceptance and commitment therapy'
/**
 * Rows that name this constant show the text 'Trauma-focused therapy'. The short name itself goes
 * nowhere.
 */
const EMDR = 'Trauma-focused therapy'
const SYSTEMIC = 'Systemic therapy'
const EFT = 'Emotionally focused therapy'

// prettier-ignore
const rows: Row[] = [
  ['Clara Whitfield', 'woman', 44, 'Portland, Oregon', PSYCHOLOGIST, 0, 'bob', 2, 0,
    'Worry is loud, and most of what it says isn’t true. We find out together which part is.\nAfter each session you take one thing with you, small enough for a bad day.',
    'Anxiety, Panic, Sleep', 'English, French', `${CBT}, ${ACT}`, '$140'],
  ['Malik Johnson', 'man', 39, 'Baltimore, Maryland', SOCIAL, 5, 'short', 0, 4,
    'Many men come to me years later than they wanted to. You’re not late.\nWe can talk about football first.',
    'Depression, Anger, Family', 'English', CBT, '$115'],
  ['Soo-jin Park', 'woman', 35, 'Seattle, Washington', COUNSELOR, 1, 'long', 0, 3,
    'I grew up between two languages and two sets of rules. If you did too, you won’t have to explain it.\nMy sessions are quiet, and they have a plan.',
    'Identity, Family, Anxiety', 'English, Korean', `${ACT}, ${SYSTEMIC}`, '$120'],
  ['Oscar Lindholm', 'man', 61, 'Minneapolis, Minnesota', PSYCHOLOGIST, 0, 'bald', 5, 1,
    'Thirty years of listening have taught me that people know more about themselves than they think.\nI ask, you find it.',
    'Grief, Life changes, Loneliness', 'English, Swedish', ACT, '$150'],
  ['Rosa Jimenez', 'woman', 48, 'Los Angeles, California', FAMILY, 3, 'curls', 0, 5,
    'Families are loud, funny and hard. I help you to be heard in yours.\nCome alone, or bring somebody.',
    'Family, Parenting, Relationships', 'English, Spanish', `${SYSTEMIC}, ${EFT}`, '$130'],
  ['Kai Nakamura', 'non-binary', 33, 'Honolulu, Hawaii', COUNSELOR, 2, 'short', 1, 0,
    'You are the expert on who you are. I’m here for the times when others don’t see it.\nNo question is too small for a session.',
    'Identity, Self-esteem, Relationships', 'English, Japanese', `${ACT}, ${EFT}`, '$110'],
  ['Miriam Gold', 'woman', 57, 'Brooklyn, New York', PSYCHOLOGIST, 0, 'curls', 5, 3,
    'I laugh with my clients, and I also sit with them when nothing is funny.\nGrief has no schedule, so we don’t make one.',
    'Grief, Loss, Chronic illness', 'English, Hebrew', EFT, '$160'],
  ['Andre Baptiste', 'man', 42, 'Miami, Florida', SOCIAL, 5, 'curls', 0, 2,
    'I worked nights in an emergency room before I became a therapist. Calm is something one can learn.\nI’ll show you how I learned it.',
    'Trauma, Panic, Burnout', 'English, French, Haitian Creole', `${EMDR}, ${CBT}`, '$125'],
  ['Helen Murray', 'woman', 63, 'Boston, Massachusetts', FAMILY, 0, 'bob', 5, 4,
    'Couples come to me when they have said everything twice. Then we begin to listen.\nI take nobody’s side but that of the two of you.',
    'Relationships, Family, Life changes', 'English', `${EFT}, ${SYSTEMIC}`, '$145'],
  ['Arjun Mehta', 'man', 37, 'Austin, Texas', COUNSELOR, 4, 'short', 0, 1,
    'My first career was in software, and I burned out in it. I know the signs, and the way back.\nWe look at your week as it is, not as it should be.',
    'Burnout, Stress, Sleep', 'English, Hindi', `${CBT}, ${ACT}`, '$120'],
  ['Leila Haddad', 'woman', 40, 'Detroit, Michigan', PSYCHOLOGIST, 2, 'long', 0, 5,
    'Some of my clients have left a country behind, others a marriage. Both take time and tea.\nI have both.',
    'Life changes, Trauma, Loss', 'English, Arabic', `${EMDR}, ${ACT}`, '$130'],
  ['Tomasz Zielinski', 'man', 50, 'Chicago, Illinois', COUNSELOR, 0, 'short', 3, 0,
    'I have been sober for nineteen years. I don’t preach, and I’m hard to shock.\nWe start where you are today.',
    'Addiction, Depression, Family', 'English, Polish', 'Motivational interviewing', '$105'],
  ['Adaeze Okonkwo', 'woman', 45, 'Atlanta, Georgia', SOCIAL, 5, 'bun', 0, 2,
    'You take care of everybody. In this hour somebody takes care of you.\nI work with parents, nurses and other people who never sit down.',
    'Burnout, Parenting, Self-esteem', 'English, Igbo', `${CBT}, ${SYSTEMIC}`, '$115'],
  ['Jonas Keller', 'man', 34, 'Denver, Colorado', PSYCHOLOGIST, 1, 'short', 4, 3,
    'If sitting still is hard for you, we can both stand up.\nI work a lot with people whose minds are faster than their days.',
    'ADHD, Self-esteem, Stress', 'English, German', CBT, '$125'],
  ['Wei Chen', 'woman', 52, 'San Francisco, California', PSYCHOLOGIST, 1, 'bob', 0, 1,
    'I explain what I do and why, and you can always say no.\nMy clients say that I’m patient. I say that they are.',
    'Anxiety, Perfectionism, Depression', 'English, Mandarin', `${CBT}, ${ACT}`, '$155'],
  ['Beatriz Fonseca', 'woman', 38, 'Newark, New Jersey', COUNSELOR, 2, 'curls', 2, 4,
    'After my first child I didn’t recognize myself. Now I help others through that first year.\nBabies are welcome in our sessions.',
    'Parenting, Depression, Relationships', 'English, Portuguese', `${EFT}, ${CBT}`, '$120'],
  ['Samira Rahimi', 'woman', 31, 'Phoenix, Arizona', SOCIAL, 2, 'bun', 1, 0,
    'Food, body and mirror can fill a whole day. We make room for other things again.\nI never talk about numbers.',
    'Eating, Self-esteem, Anxiety', 'English, Farsi', `${ACT}, ${CBT}`, '$115'],
  ['William Hart', 'man', 66, 'Nashville, Tennessee', FAMILY, 0, 'short', 5, 2,
    'I’ve been married for forty years and divorced for two of them. It’s a long story, and I learned from it.\nTell me yours.',
    'Relationships, Loneliness, Grief', 'English', EFT, '$110'],
  ['Thuy Tran', 'woman', 43, 'Houston, Texas', PSYCHOLOGIST, 1, 'long', 0, 2,
    'Pain that stays changes everything: sleep, friends, plans. I help you to live beside it, and sometimes to lose it.\nWe go at the pace of your body.',
    'Chronic illness, Sleep, Depression', 'English, Vietnamese', `${ACT}, ${CBT}`, '$135'],
  ['Gabriel Santos', 'man', 36, 'Orlando, Florida', COUNSELOR, 3, 'curls', 1, 3,
    'Panic attacks are terrible and they pass. I have had them, and I can show you how they pass sooner.\nWe practice together until you can do it alone.',
    'Panic, Anxiety, Stress', 'English, Portuguese, Spanish', `${CBT}, ${EMDR}`, '$120'],
  ['Ingrid Nilsen', 'woman', 59, 'Anchorage, Alaska', SOCIAL, 0, 'long', 5, 1,
    'Up here we know long winters. I know what helps in them.\nYou don’t have to be cheerful with me.',
    'Depression, Loneliness, Addiction', 'English, Norwegian', `${CBT}, Motivational interviewing`, '$110'],
  ['Elijah Brooks', 'man', 47, 'Charlotte, North Carolina', PSYCHOLOGIST, 4, 'bald', 0, 5,
    'I served for eleven years and have worked with veterans for twelve. What you’ve seen can be said here.\nAnd what can’t be said can wait.',
    'Trauma, Sleep, Anger', 'English', EMDR, '$130'],
  ['Robyn Tallchief', 'non-binary', 41, 'Tulsa, Oklahoma', COUNSELOR, 3, 'long', 0, 4,
    'I was raised by my grandmother, who listened with her whole face. I try to do the same.\nStories are how I work.',
    'Loss, Identity, Family', 'English', `${SYSTEMIC}, ${ACT}`, '$105'],
  ['Anna Kowalczyk', 'woman', 29, 'Philadelphia, Pennsylvania', COUNSELOR, 0, 'bun', 4, 5,
    'If this is your first time in therapy: hello. I’ll explain everything, and you can ask me anything.\nMany of my clients are students, or feel like one.',
    'Anxiety, Loneliness, Life changes', 'English, Polish', `${CBT}, ${ACT}`, '$95'],
]

/** Therapists whom members find when they look for one. They keep out of the communities. */
export const therapists: Person[] = rows.map(
  ([name, gender, age, city, title, skin, hair, hairColor, top]) => {
    const [firstName = '', lastName = ''] = name.split(' ')
    // The property names have to be those of Look, since the shorthand takes them from the
    // columns. The numbers are places in the color lists of portrait.ts, from 0 to 5.
    const look = { skin, hair, hairColor, top }
    // Everybody in this table has work, so each of them gets the PRACTITIONER role, a row in
    // practitioners and a picture. `as const` keeps the role a literal, which Person asks for.
    const work = { role: 'PRACTITIONER' as const, title, gender, look }
    // The nickname is both names run together, 'Clara Whitfield' becoming 'ClaraWhitfield', and
    // addPerson stores it as the public name. Person requires a voice, though this table has no
    // column for one.
    return { firstName, lastName, nickname: firstName + lastName, age, city, voice: '', work }
  },
)

/** Their words, by first name. */
export const introductions = rows.map(([name, , , , , , , , , ...words]) => {
  // The pattern above skips eight places after the name, gender to top, so `words` begins at the
  // tenth column, the statement. Because Row is a tuple, the rest keeps its exact length of five
  // and each name here is a plain string. Whoever adds a column before the statement must add a
  // comma to that pattern.
  const [statement, specialties, languages, orientations, fees] = words
  // The first name is cut out as in `therapists`, so that it equals the `firstName` of the Person.
  // `split` gives at least one part even for a text without a space, which is why the `!` holds.
  // Fees stay text with their currency sign, such as '$140', and are no numbers to reckon with.
  return { firstName: name.split(' ')[0]!, statement, specialties, languages, orientations, fees }
})
