import { statSync } from 'node:fs'
import { RELAX_EXERCISE_MAP } from '../../www/js/clientservices/relax/exerciseTitles.ts'
import type { Meditation, MeditationGroup } from '../../www/js/clientservices/relax/meditation.ts'
import { activityNamed } from '../activities/catalogue.ts'
import { picture } from '../pictures/pictures.ts'
import { filmAddress } from './media.ts'
import { narrations, type Narration } from './narrations.ts'
import { options } from './options.ts'

const groups = {
  calm: {
    id: 3,
    title: 'Calm down now',
    description: 'For moments in which everything is too much.',
    color: '#2ae2a2',
  },
  body: {
    id: 1,
    title: 'Loosen your body',
    description: 'A tense body keeps the head awake. Begin there.',
    color: '#ffc15e',
  },
  mind: {
    id: 2,
    title: 'Clear your head',
    description: 'Step back from your thoughts, and see them pass.',
    color: '#90c7f9',
  },
  rest: {
    id: 4,
    title: 'Listen and rest',
    description: 'Nothing to do, nothing to learn. Only sounds and pictures.',
    color: '#ff997d',
  },
} satisfies Record<string, MeditationGroup>

type Texts = Pick<Meditation, 'title' | 'shortDescription'>

function exercise(
  activity: keyof typeof RELAX_EXERCISE_MAP,
  group: MeditationGroup,
  image: string,
  texts: Texts,
  content: Partial<Meditation>,
): Meditation {
  const { id: activityId } = activityNamed(activity)!
  return {
    // Older links know the exercises by their places in the table.
    id: Object.keys(RELAX_EXERCISE_MAP).indexOf(activity) + 1,
    ...{ activityId, activity: { id: activityId!, activity } },
    ...{ group, groupId: group.id, image, ...texts, description: texts.shortDescription, ...content },
  }
}

const idsOf = (...chosen: { id: number }[]) => chosen.map(({ id }) => ({ id }))

/** The files are as even as they are spoken: 24 kbit make a second. */
function spoken({ name, paragraphs }: Narration): Partial<Meditation> {
  const audio = `${name}.mp3`
  const { size } = statSync(new URL(`media/${audio}`, import.meta.url))
  return {
    ...{ audio, size, audioLength: Math.floor((size * 8) / 24_000) },
    script: paragraphs.map((paragraph) => `<p>${paragraph}</p>`).join(''),
    preferences: idsOf(options.sound, options.ending),
  }
}

const film = (name: string) => ({ videoUrl: filmAddress(`${name}.mp4`), videoLength: 64 })

export const catalogue: Meditation[] = [
  exercise(
    ...(['COMPLETED_BREATHING', groups.calm, picture('breath')] as const),
    {
      title: 'Deep breathing',
      shortDescription: 'A circle of light opens and closes. Breathe with it, and let your body calm down.',
    },
    { preferences: idsOf(options.cycle, options.breathSounds, options.sound, options.ending) },
  ),
  exercise(
    ...(['COMPLETED_CALM_BREATHE', groups.calm, picture('sea', 1)] as const),
    { title: 'Slow breaths', shortDescription: 'Two minutes that slow your heart down, wherever you are.' },
    spoken(narrations.slowBreaths),
  ),
  exercise(
    ...(['COMPLETED_PANIC_EMERGENCY', groups.calm, picture('rain', 1)] as const),
    {
      title: 'When panic comes',
      shortDescription:
        'A voice that stays with you until the wave has passed. New pain in your chest, or fainting? Call 911 first.',
    },
    spoken(narrations.panic),
  ),
  exercise(
    ...(['COMPLETED_MUSCLE_RELAXATION', groups.body, picture('noon')] as const),
    {
      title: 'Tighten and let go',
      shortDescription: 'Make each part of you tight for a moment, and feel it grow soft.',
    },
    spoken(narrations.muscles),
  ),
  exercise(
    ...(['COMPLETED_MINDFUL_BODY_SCAN', groups.body, picture('dawn')] as const),
    {
      title: 'A walk through your body',
      shortDescription: 'From your feet to your forehead, slowly, without changing anything.',
    },
    spoken(narrations.bodyScan),
  ),
  exercise(
    ...(['COMPLETED_MINDFUL_SENSES', groups.mind, picture('forest')] as const),
    {
      title: 'Five senses',
      shortDescription: 'Out of your head and into the room, by what you hear, see and feel.',
    },
    spoken(narrations.senses),
  ),
  exercise(
    ...(['COMPLETED_DEFUSION', groups.mind, picture('forest', 2)] as const),
    {
      title: 'Leaves on a stream',
      shortDescription: 'Put each thought on a leaf, and let the water take it along.',
    },
    spoken(narrations.leaves),
  ),
  exercise(
    ...(['COMPLETED_SELF_COMPASSION', groups.mind, picture('room', 1)] as const),
    {
      title: 'A kind word for yourself',
      shortDescription: 'Speak to yourself as you would to a friend who has the same trouble.',
    },
    spoken(narrations.kindness),
  ),
  exercise(
    ...(['COMPLETED_POSITIVE_VISUALIZATION', groups.mind, picture('dawn', 3)] as const),
    {
      title: 'Words for you',
      shortDescription: 'Breathe slowly, and hear with each breath what you want to believe.',
    },
    { preferences: idsOf(options.affirmation, options.cycle, options.sound, options.ending) },
  ),
  exercise(
    ...(['COMPLETED_BEDTIME', groups.rest, picture('night', 1)] as const),
    {
      title: 'Falling asleep',
      shortDescription: 'The lights go out in a house on a hill, one after the other.',
    },
    { ...spoken(narrations.fallingAsleep), preferences: idsOf(options.sound, options.endingOfNight) },
  ),
  exercise(
    ...(['COMPLETED_UNGUIDED_MEDITATION', groups.rest, picture('dusk')] as const),
    {
      title: 'Quiet time with sounds',
      shortDescription: 'Choose a sound and a length. Nobody speaks.',
    },
    { preferences: idsOf(options.sound, options.length, options.bell, options.ending) },
  ),
  exercise(
    ...(['COMPLETED_MINDFUL_OBSERVE', groups.rest, picture('rain', 2)] as const),
    { title: 'Rain on the lake', shortDescription: 'A minute to watch the rings on the water.' },
    film('rain-on-the-lake'),
  ),
  exercise(
    ...(['COMPLETED_FINDING_PEACE', groups.rest, picture('night', 3)] as const),
    { title: 'An evening by the fire', shortDescription: 'A minute to watch the sparks rise.' },
    film('an-evening-by-the-fire'),
  ),
]
