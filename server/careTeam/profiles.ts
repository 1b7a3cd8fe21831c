import type { Practitioner } from '../../www/js/clientservices/careTeam/careTeam.ts'
import { introductions } from '../cast/therapists.ts'

type Profile = Pick<Practitioner, 'statement' | 'specialties' | 'languages' | 'orientations' | 'fees'>

const list = <Name extends string>(name: Name, words: string) =>
  words.split(', ').map((word) => ({ [name]: word }) as Record<Name, string>)

function profile(statement: string, specialties: string, languages: string, therapy?: Therapy): Profile {
  return {
    statement: statement.replace(/[^\n]+/g, '<p>$&</p>'),
    specialties: list('specialty', specialties),
    languages: list('language', languages),
    ...(therapy && { orientations: list('orientation', therapy.orientations), fees: therapy.fees }),
  }
}

interface Therapy {
  orientations: string
  fees: string
}

/** How coaches and therapists introduce themselves, by their first names. */
export const profiles: Record<string, Profile> = {
  Noa: profile(
    'I grew up by a lake and still think best near water. With me you look for one small thing that fits into your real week, not into a perfect one.\nWe write to each other, and when it helps, we talk.',
    'Habits, Stress, Rest',
    'English, Swedish',
  ),
  Marcus: profile(
    'I coached track for twelve years before I coached people through Mondays. Nobody starts at full speed, and nobody has to.\nTell me what a good day looks like for you, and we’ll build the warm-up together.',
    'Motivation, Movement, Confidence',
    'English',
  ),
  Yuki: profile(
    'Sleep is not a task. It comes when the evening lets it.\nI help you find out what your evening is missing. Often it is less than you think.',
    'Sleep, Evening routines, Shift work',
    'English, Japanese',
  ),
  Ines: profile(
    'I listen first. In our first session there is no form and no hurry.\nI work with people who carry worry or grief, and I explain each step before we take it.',
    'Anxiety, Grief, Life changes',
    'English, Portuguese, Spanish',
    { orientations: 'Cognitive behavioral therapy, Acceptance and commitment therapy', fees: '$140' },
  ),
  Samuel: profile(
    'Most of what hurts us happened between people, and between people it can heal.\nI see individuals and couples. Silence is welcome.',
    'Relationships, Family, Loss',
    'English, Igbo',
    { orientations: 'Systemic therapy, Emotionally focused therapy', fees: '$130' },
  ),
  Hannah: profile(
    'No big words. You tell me what is going on, I tell you what I see, and we try something until next week.\nIf it doesn’t help, we try something else.',
    'Burnout, Depression, Self-esteem',
    'English, German',
    { orientations: 'Cognitive behavioral therapy', fees: '$110' },
  ),
  Daniel: profile(
    'Some things are easier to say in the language you grew up with. Con gusto, también en español.\nI have worked with families and veterans for fifteen years.',
    'Trauma, Family, Addiction',
    'English, Spanish',
    { orientations: 'Trauma-focused therapy, Motivational interviewing', fees: '$120' },
  ),
  Priya: profile(
    'The mind follows rules, and it is a relief to know them. I explain what happens in you, and what medicine can and cannot do.\nWe decide together.',
    'Panic, Bipolar disorder, Medication',
    'English, Tamil, Hindi',
    { orientations: 'Integrative psychiatry', fees: '$180' },
  ),
  ...Object.fromEntries(
    introductions.map(({ firstName, statement, specialties, languages, ...therapy }) => [
      firstName,
      profile(statement, specialties, languages, therapy),
    ]),
  ),
}
