/*
 * Holds the people of the little world as compact rows and turns them into Person objects once,
 * when the module loads. `coach` and `therapist` build the work of those who have one, `person`
 * gives the columns their names, and the result is joined with the separate list of therapists to
 * `everyone`. The cast makes accounts and draws pictures from `everyone`, and finds somebody in it
 * by first name. At run time the import goes one way, since the therapists take only types from
 * here.
 */
import type { Look } from './portrait.ts'
import { therapists } from './therapists.ts'

/** As members may wish it of a therapist. */
export type Gender = 'woman' | 'man' | 'non-binary'

/**
 * The people of the little world that the app is tried in, the same in every feature. Their e-mail addresses are
 * their first names: `robin@example.com`.
 */
export interface Person {
  /**
   * The key to a person: castMembers has it as its primary key, and the picture route searches by
   * it. It must be unique over `people` and `therapists` together, because addCast passes over a
   * name that it already has and `find` stops at the first match.
   */
  firstName: string
  lastName: string
  /** Their name in communities. */
  nickname: string
  /**
   * addPerson counts the birth year back from the current UTC year when it makes the account: 34
   * in 2030 gives 1996. The date is stored, so the member grows older while this number stays.
   */
  age: number
  city: string
  /** How they write, for whoever puts words into their mouths. */
  voice: string
  /** Coaches and therapists. */
  work?: { role: 'COACH' | 'PRACTITIONER'; title: string; look: Look; gender?: Gender }
}

/**
 * `as const` keeps the literal type 'COACH'. As a plain string the role would not fit
 * `Person['work']`.
 */
const coach = (title: string, look: Look) => ({ role: 'COACH' as const, title, look })
/**
 * Gender is optional in Person because coaches have none, but a parameter here, so no therapist
 * can be written down without it.
 */
const therapist = (title: string, gender: Gender, look: Look) => ({
  role: 'PRACTITIONER' as const,
  ...{ title, gender, look },
})

/**
 * Derived from the parameters of `person`, so a changed column is checked in each row. The last
 * one, `work`, may be left out.
 */
type Row = [...Parameters<typeof person>]
function person(
  name: string,
  nickname: string,
  age: number,
  city: string,
  voice: string,
  work?: Person['work'],
) {
  // 'Noa Lindgren' becomes 'Noa' and 'Lindgren'. A third word would be dropped, so a double first
  // name needs a hyphen.
  const [firstName = '', lastName = ''] = name.split(' ')
  return { firstName, lastName, nickname, age, city, voice, work } satisfies Person
}

/**
 * addCast skips whoever is in castMembers already, so a new age, nickname or title here does not
 * reach an account that exists. A changed look does, because the picture is drawn from this list
 * at each request. A changed first name counts as a new person.
 */
const rows: Row[] = [
  ['Robin Meadows', 'RiverRobin', 34, 'Portland, Oregon', 'honest, a little shy, notices small things'],
  [
    'Noa Lindgren',
    'CoachNoa',
    41,
    'Minneapolis, Minnesota',
    'warm and practical, ends with one small question',
    coach('Health coach', { skin: 1, hair: 'bob', hairColor: 4, top: 0 }),
  ],
  [
    'Ines Duarte',
    'InesDuarte',
    52,
    'Boston, Massachusetts',
    'calm, exact, never hurried',
    therapist('Clinical psychologist', 'woman', { skin: 2, hair: 'long', hairColor: 1, top: 1 }),
  ],
  [
    'Marcus Bell',
    'CoachMarcus',
    38,
    'Atlanta, Georgia',
    'cheerful, sports pictures, always on the member’s side',
    coach('Health coach', { skin: 4, hair: 'short', hairColor: 0, top: 2 }),
  ],
  [
    'Yuki Tanaka',
    'CoachYuki',
    29,
    'Seattle, Washington',
    'short sentences, kind, likes lists of three',
    coach('Sleep coach', { skin: 1, hair: 'bun', hairColor: 0, top: 3 }),
  ],
  [
    'Samuel Okafor',
    'SamuelOkafor',
    47,
    'Chicago, Illinois',
    'slow and deep, asks more than he tells',
    therapist('Licensed marriage and family therapist', 'man', {
      skin: 5,
      hair: 'bald',
      hairColor: 0,
      top: 4,
    }),
  ],
  [
    'Hannah Weiss',
    'HannahWeiss',
    36,
    'Denver, Colorado',
    'plain words, dry humor',
    therapist('Licensed clinical social worker', 'woman', { skin: 0, hair: 'curls', hairColor: 3, top: 1 }),
  ],
  [
    'Daniel Reyes',
    'DanielReyes',
    44,
    'San Antonio, Texas',
    'friendly, switches to Spanish when asked',
    therapist('Licensed professional counselor', 'man', { skin: 3, hair: 'short', hairColor: 1, top: 5 }),
  ],
  [
    'Priya Raman',
    'PriyaRaman',
    58,
    'San Jose, California',
    'gentle, explains how the mind works',
    therapist('Psychiatrist', 'woman', { skin: 4, hair: 'bun', hairColor: 5, top: 0 }),
  ],
  ['Sam Novak', 'NightShiftSam', 31, 'Cleveland, Ohio', 'tired nurse, jokes at four in the morning'],
  ['Maren Holt', 'SlowMornings', 45, 'Burlington, Vermont', 'long, careful, thanks everybody by name'],
  ['Dev Patel', 'DevInDebug', 27, 'Austin, Texas', 'lower case, compares moods with broken software'],
  ['Grace Kim', 'QuietGrace', 22, 'Los Angeles, California', 'student, few words, many question marks'],
  ['Walter Briggs', 'OldOak71', 71, 'Duluth, Minnesota', 'signs every post, writes of his dog Biscuit'],
  ['Lucia Moreno', 'LuciaSings', 39, 'Miami, Florida', 'lively, exclamation marks, sings in a choir'],
  ['Theo Brandt', 'TheoOutside', 33, 'Boise, Idaho', 'hikes, photographs clouds, says little of himself'],
  ['Amina Yusuf', 'AminaBakes', 29, 'Columbus, Ohio', 'kind and funny, there is always bread involved'],
  ['Connor Walsh', 'OneDayConnor', 36, 'Philadelphia, Pennsylvania', 'sober for two years, direct, no drama'],
  [
    'Elena Petrova',
    'PaperBoats',
    42,
    'Sacramento, California',
    'poetic, single mother of twins, writes late',
  ],
  ['Jonah Adler', 'JonahInTheWhale', 25, 'Brooklyn, New York', 'anxious, ironic, apologizes for long posts'],
  ['Ruth Coleman', 'GardenRuth', 64, 'Asheville, North Carolina', 'widow, gardens, comforts without advice'],
  ['Mateo Vargas', 'MateoRuns', 30, 'Phoenix, Arizona', 'counts everything, proud of each kilometer'],
  ['Ivy Thompson', 'IvyLeaf', 19, 'Madison, Wisconsin', 'first year away from home, emojis, very open'],
  ['Omar Haddad', 'OmarListens', 48, 'Dearborn, Michigan', 'answers others before he tells of himself'],
  ['Freya Olsen', 'FreyaKnits', 53, 'Fargo, North Dakota', 'understated, "not too bad" means a good day'],
  ['Caleb Nguyen', 'CalebOffline', 28, 'Houston, Texas', 'tries to leave his phone alone, fails, laughs'],
  ['Nadia Rossi', 'NadiaBreathes', 35, 'Providence, Rhode Island', 'panic attacks, precise about what helps'],
  ['Eli Carter', 'EliAndTheSea', 40, 'Charleston, South Carolina', 'veteran, short lines, sails at dawn'],
  ['Zoe Martin', 'ZoeDraws', 24, 'Minneapolis, Minnesota', 'draws what she cannot say, playful'],
  [
    'Henry Lawson',
    'HenryAtHome',
    57,
    'Omaha, Nebraska',
    'cares for his father, patient, sometimes at the end',
  ],
]

/**
 * Rows of five columns leave `work` undefined. Such a person gets no role and no row in
 * practitioners, and the picture route answers 404 for them.
 */
export const people: Person[] = rows.map((row) => person(...row))

/**
 * addCast walks through this in order, so the practitioners that it adds get rising ids in the
 * same order.
 */
export const everyone: Person[] = [...people, ...therapists]
