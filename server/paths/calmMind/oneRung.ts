import { activityNamed } from '../../activities/catalogue.ts'
import { picture } from '../../pictures/pictures.ts'
import type { Day } from '../journey.ts'
import { mediaAddress } from '../media.ts'

export const oneRung: Day = {
  name: 'One rung at a time',
  byline: 'Your goal gets a first step',
  backgroundImageUrl: picture('noon', 1),
  activities: [
    {
      type: 'AUDIO',
      label: 'Listen',
      name: 'The lowest rung',
      url: mediaAddress('lesson-the-lowest-rung.mp3'),
      lessonKey: 'LESSON_THE_LOWEST_RUNG',
      infoCards: [
        {
          layout: 'AUDIO_INTRO',
          cardTitle: 'The lowest rung',
          cardText: '<p>How to come closer to something that you have been putting off.</p>',
        },
      ],
    },
    {
      type: 'INFOCARD',
      label: 'Read',
      name: 'What a ladder can look like',
      infoCards: [
        {
          layout: 'ANXIETY_LADDER',
          cardTitle: 'Look up the number',
          cardText:
            '<p>Sam has been meaning to call an old friend for months. Today he only looks up the number.</p>',
          imageUrl: picture('room', 1),
          layoutAttributes: { cardtitlelabel: 'STEP' },
        },
        {
          layout: 'ANXIETY_LADDER',
          cardTitle: 'Send three words',
          cardText:
            '<p>“Thinking of you.” No question, so no answer to wait for. His heart beats faster, and then it stops minding.</p>',
          imageUrl: picture('dusk', 2),
          layoutAttributes: { cardtitlelabel: 'STEP' },
        },
        {
          layout: 'ANXIETY_LADDER',
          cardTitle: 'Call for five minutes',
          cardText:
            '<p>On Sunday, with the kettle on, so that there is a reason to end. They talk for an hour.</p>',
          imageUrl: picture('noon', 2),
          buttonText: 'Now my own',
          layoutAttributes: { cardtitlelabel: 'STEP' },
        },
      ],
    },
    { type: 'SET_MOTIVATION', label: 'Goals', name: 'Say why your goal matters' },
    { type: 'GOAL_SETTING', label: 'Goals', name: 'Plan five small steps' },
    {
      type: 'ACTIVITY',
      activityId: activityNamed('COMPLETED_ANXIETY_CIRCLE_OF_SUPPORT_WIZARD')!.id,
      label: 'People',
      name: 'Name who holds the ladder',
    },
  ],
}
