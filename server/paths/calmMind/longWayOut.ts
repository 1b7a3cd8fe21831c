import { activityNamed } from '../../activities/catalogue.ts'
import { picture } from '../../pictures/pictures.ts'
import type { Day } from '../journey.ts'

export const longWayOut: Day = {
  name: 'The long way out',
  byline: 'Of all that is busy in you, your breath listens first',
  backgroundImageUrl: picture('forest'),
  activities: [
    {
      type: 'INFOCARD',
      label: 'Read',
      name: 'Out for longer than in',
      infoCards: [
        {
          layout: 'MINDFUL_INTRO',
          cardTitle: 'Out for longer than in',
          cardText: '<p>You cannot tell your heart to slow down. You can ask your breath to.</p>',
          imageUrl: picture('forest', 1),
        },
        {
          layout: 'SOLIDCOLOR',
          cardTitle: 'In, as if you smelled bread',
          cardText: '<p>Through your nose, without pulling. It comes by itself.</p>',
          layoutAttributes: { backgroundcolor: 'yellow' },
        },
        {
          layout: 'SOLIDCOLOR',
          cardTitle: 'Out, as if you cooled your tea',
          cardText:
            '<p>Through your lips, and slowly. Let this be the longer part. Most people find it calming.</p>',
          buttonText: 'Done',
          layoutAttributes: { backgroundcolor: 'green' },
        },
      ],
    },
    {
      type: 'ACTIVITY',
      activityId: activityNamed('COMPLETED_BREATHING')!.id,
      label: 'Relax',
      name: 'Breathe with the circle',
    },
    {
      type: 'ACTIVITY',
      activityId: activityNamed('COMPLETED_ANXIETY_SLEEP_ROUTINE_WIZARD')!.id,
      label: 'Sleep',
      name: 'Give your evening a shape',
    },
    { type: 'MOOD', label: 'Check in', name: 'How do you feel now?' },
  ],
}
