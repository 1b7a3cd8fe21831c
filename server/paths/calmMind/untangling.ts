import { activityNamed } from '../../activities/catalogue.ts'
import { picture } from '../../pictures/pictures.ts'
import type { Day } from '../journey.ts'
import { mediaAddress } from '../media.ts'

export const untangling: Day = {
  name: 'Untangling',
  byline: 'One thought at a time',
  backgroundImageUrl: picture('rain'),
  activities: [
    {
      type: 'LESSON',
      label: 'Listen',
      name: 'The radio in the kitchen',
      url: mediaAddress('lesson-the-radio-in-the-kitchen.mp3'),
      lessonKey: 'LESSON_THE_RADIO_IN_THE_KITCHEN',
    },
    {
      type: 'ACTIVITY',
      activityId: activityNamed('COMPLETED_RETHINK')!.id,
      label: 'Write',
      name: 'Turn one thought around',
      infoCards: [
        {
          layout: 'MINDFUL_INTRO',
          cardTitle: 'Turn one thought around',
          cardText:
            '<p>Take a small one that keeps coming back. You write it down, look at it from the other side, and see what else could be true.</p><p>In the list that opens now, choose <b>Reframe</b>.</p>',
          layoutAttributes: { backgroundcolor: 'purple' },
        },
      ],
    },
    {
      type: 'INFOCARD',
      label: 'Read',
      name: 'Is it yours to solve today?',
      infoCards: [
        {
          layout: 'ANXIETY_YES_NO',
          cardTitle: 'Can you do something about it today?',
          cardText: '<p>Think of what has been on your mind most.</p>',
          layoutAttributes: { textalign: 'center', backgroundcolor: 'yellow' },
        },
        {
          layout: 'SOLIDCOLOR',
          cardTitle: 'Either way, it may rest now',
          cardText:
            '<p><b>If you can,</b> make it small: one call, one line, one drawer. That is enough for today.</p><p><b>If you cannot,</b> give it a time: tomorrow at five, for a quarter of an hour. When it comes earlier, tell it when you are open.</p>',
          imageUrl: picture('dusk', 2),
          buttonText: 'Done',
          layoutAttributes: { backgroundcolor: 'orange' },
        },
      ],
    },
  ],
}
