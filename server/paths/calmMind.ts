import type {
  GuidedPath,
  InfoCard,
  PathDay,
  PathDayActivity,
} from '../../www/js/clientservices/paths/path.ts'
import { activityNamed } from '../activities/catalogue.ts'
import { picture } from '../pictures/pictures.ts'
import { mediaAddress } from './media.ts'

const JOURNEY = 5

type Card = Omit<InfoCard, 'id' | 'buttonText'> & { buttonText?: string }
type Activity = Omit<PathDayActivity, 'id' | 'pathId' | 'pathDayId' | 'infoCards'> & { infoCards?: Card[] }
type Day = Omit<PathDay, 'id' | 'pathId' | 'ordinal' | 'pathDayActivities'> & { activities: Activity[] }

const days: Day[] = [
  {
    name: 'A first pause',
    byline: 'Why a mind gets busy, and why yours is not broken',
    backgroundImageUrl: picture('dawn'),
    activities: [
      {
        type: 'INFOCARD',
        label: 'Read',
        name: 'Your mind means well',
        infoCards: [
          {
            layout: 'MINDFUL_INTRO',
            cardTitle: 'Your mind means well',
            cardText:
              '<p>Welcome. This takes three minutes. You can stop at any time and come back later.</p>',
            layoutAttributes: { cardtitlecolor: 'white' },
          },
          {
            layout: 'SOLIDCOLOR',
            cardTitle: 'It is looking out for you',
            cardText:
              '<p>A busy mind is not a faulty one. It looks for what could go wrong, so that you are ready for it. Long ago that kept people alive.</p>',
            imageUrl: picture('forest', 2),
            imageAltText: 'A path through a light forest',
            layoutAttributes: { backgroundcolor: 'green' },
          },
          {
            layout: 'ANXIETY_YES_NO',
            cardTitle: 'Did your mind run ahead of you today?',
            cardText: '<p>Perhaps to a talk tomorrow, or to something you said last week.</p>',
            layoutAttributes: { textalign: 'center' },
          },
          {
            layout: 'ANXIETY',
            cardTitle: 'Either answer is fine',
            cardText:
              '<p>Most people’s minds do it many times an hour. In the next days you will learn to <b>notice</b> it, to <b>slow it down</b>, and to choose what you do next.</p>',
          },
        ],
      },
      {
        type: 'LESSON',
        label: 'Listen',
        name: 'The smoke alarm',
        url: mediaAddress('lesson-the-smoke-alarm.mp3'),
        lessonKey: 'LESSON_THE_SMOKE_ALARM',
      },
      { type: 'MOOD', label: 'Check in', name: 'How are you right now?' },
    ],
  },
  {
    name: 'Noticing',
    byline: 'A quieter day. Skip it if today is full',
    canSkip: true,
    backgroundImageUrl: picture('sea'),
    activities: [
      {
        type: 'VIDEO',
        label: 'Watch',
        name: 'Half a minute by the water',
        originalUrl: JSON.stringify({ url: mediaAddress('a-minute-by-the-water.mp4') }),
        infoCards: [
          {
            layout: 'MINDFUL_INTRO_VIDEO',
            cardTitle: 'Half a minute by the water',
            cardText: '<p>Nothing happens in this film. That is the point.</p>',
            layoutAttributes: { cardtitlecolor: 'white' },
          },
          {
            layout: 'SOLIDCOLOR_VIDEO',
            cardTitle: 'Let your eyes rest',
            cardText:
              '<p>Follow the boat, or the waves, or neither. When a thought comes, let it sail on.</p>',
            imageUrl: picture('sea', 1),
            imageAltText: 'A sailing boat on a calm sea',
            buttonText: 'Watch',
            layoutAttributes: { backgroundcolor: 'blue' },
          },
        ],
      },
      { type: 'HEALTH', label: 'Check in', name: 'Rate one of your habits' },
      {
        type: 'INFOCARD',
        label: 'Read',
        name: 'Three things you can hear',
        infoCards: [
          {
            layout: 'DEFAULT',
            cardTitle: 'Three things you can hear',
            cardText:
              '<p>Stay where you are. Listen for a sound that is far away, one that is near, and one that you make yourself.</p><p>That was a pause. It counts, however short it was.</p>',
            imageUrl: picture('rain', 1),
            imageAltText: 'Rain on a quiet lake',
            buttonText: 'Done',
          },
        ],
      },
    ],
  },
  {
    name: 'Untangling',
    byline: 'One thought at a time',
    backgroundImageUrl: picture('rain'),
    activities: [
      {
        type: 'AUDIO',
        label: 'Listen',
        name: 'A minute for your shoulders',
        url: mediaAddress('lesson-a-minute-for-your-shoulders.mp3'),
        lessonKey: 'LESSON_A_MINUTE_FOR_YOUR_SHOULDERS',
        infoCards: [
          {
            layout: 'MINDFUL_INTRO_AUDIO',
            cardTitle: 'A minute for your shoulders',
            cardText:
              '<p>Tight thoughts sit in tight shoulders. Loosen these first, and the others follow.</p>',
            layoutAttributes: { cardtitlecolor: 'white' },
          },
        ],
      },
      {
        type: 'ACTIVITY',
        activityId: activityNamed('COMPLETED_RETHINK')!.id,
        label: 'Write',
        name: 'Turn one thought around',
      },
      {
        type: 'INFOCARD',
        label: 'Read',
        name: 'One rung at a time',
        infoCards: [
          {
            layout: 'ANXIETY_LADDER',
            cardTitle: 'One rung at a time',
            cardText:
              '<p>What you avoid grows. What you meet in small doses gets smaller. Put the easiest version of it on the lowest rung, and begin there.</p>',
            imageUrl: picture('noon', 1),
            layoutAttributes: { cardtitlelabel: 'STEP' },
          },
        ],
      },
    ],
  },
  {
    name: 'Small steps',
    byline: 'What would you do if worry took less room?',
    backgroundImageUrl: picture('noon'),
    activities: [
      {
        type: 'AUDIO',
        label: 'Listen',
        name: 'Your shoulders again',
        url: mediaAddress('lesson-a-minute-for-your-shoulders.mp3'),
        lessonKey: 'LESSON_A_MINUTE_FOR_YOUR_SHOULDERS',
        infoCards: [
          {
            layout: 'AUDIO_INTRO',
            cardTitle: 'The same minute again',
            cardText:
              '<p>The second time is easier. After a week your shoulders know the way by themselves.</p>',
          },
        ],
      },
      {
        type: 'ACTIVITY',
        activityId: activityNamed('COMPLETED_ANXIETY_YOUR_ANXIETY_GOALS')!.id,
        label: 'Write',
        name: 'What you want to get back',
        infoCards: [
          {
            layout: 'ANXIETY_INTRO',
            cardTitle: 'What you want to get back',
            cardText:
              '<p>Worry takes things away without asking. Choose one that you would like to have again.</p>',
          },
          {
            layout: 'TEXT_INPUT',
            cardTitle: 'In your own words',
            cardText:
              '<p>Say what, how often and by when. “Have lunch with a colleague once a week until spring” is better than “be less shy”.</p>',
            buttonText: 'Save',
          },
        ],
      },
      { type: 'SET_MOTIVATION', label: 'Goals', name: 'Say why it matters to you' },
      { type: 'GOAL_SETTING', label: 'Goals', name: 'Plan five small steps' },
    ],
  },
  {
    name: 'Looking back',
    byline: 'You have come further than it feels',
    backgroundImageUrl: picture('dusk'),
    activities: [
      {
        type: 'AUDIO',
        label: 'Listen',
        name: 'Your alarm, once more',
        url: mediaAddress('lesson-the-smoke-alarm.mp3'),
        lessonKey: 'LESSON_THE_SMOKE_ALARM',
        infoCards: [
          {
            layout: 'SOLIDCOLOR_AUDIO',
            cardTitle: 'Has your alarm rung this week?',
            cardText: '<p>Hear about it once more, and think of a time when you went and looked.</p>',
            imageUrl: picture('room', 1),
            imageAltText: 'A green sofa under a window',
            layoutAttributes: { backgroundcolor: 'green' },
          },
        ],
      },
      {
        type: 'ACTIVITY',
        activityId: activityNamed('COMPLETED_ANXIETY_LOOKING_BACK_AT_YOUR_GOAL')!.id,
        label: 'Write',
        name: 'Read your goal again',
        infoCards: [
          { layout: 'ANXIETY_SMART_GOAL_DISPLAY', cardTitle: 'This is what you wrote', cardText: '' },
          {
            layout: 'TEXT_INPUT',
            cardTitle: 'What has changed since then?',
            cardText: '<p>Small things count. So does “nothing yet”.</p>',
            buttonText: 'Save',
          },
        ],
      },
      { type: 'MOOD', label: 'Check in', name: 'How are you now?' },
    ],
  },
]

/** Days have ids like 502, their activities like 50201, their cards like 5020101. */
export const calmMind: GuidedPath = {
  id: JOURNEY,
  name: 'Calm for a busy mind',
  description:
    'Five short days on worry: what it wants, how to slow it down, and what to do with the room it leaves.',
  byline: 'Five days, a few minutes each',
  backgroundImageUrl: picture('dawn', 1),
  hidden: false,
  pathDays: days.map(({ activities, ...day }, ordinal) => {
    const pathDayId = JOURNEY * 100 + ordinal + 1
    const pathDayActivities = activities.map((activity, index) => numbered(activity, pathDayId, index))
    return { ...day, id: pathDayId, pathId: JOURNEY, ordinal, pathDayActivities }
  }),
}

function numbered(
  { infoCards = [], ...activity }: Activity,
  pathDayId: number,
  index: number,
): PathDayActivity {
  const id = pathDayId * 100 + index + 1
  return {
    ...activity,
    id,
    pathId: JOURNEY,
    pathDayId,
    infoCards: infoCards.map((card, step) => ({ buttonText: 'Go on', ...card, id: id * 100 + step + 1 })),
  }
}
