import { activityNamed } from '../../activities/catalogue.ts'
import { picture } from '../../pictures/pictures.ts'
import type { Day } from '../journey.ts'
import { mediaAddress } from '../media.ts'

export const noticing: Day = {
  name: 'Noticing',
  byline: 'A quieter day. Skip it if today is full',
  canSkip: true,
  backgroundImageUrl: picture('sea'),
  activities: [
    { type: 'HEALTH', label: 'Check in', name: 'Rate one of your habits' },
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
          imageUrl: picture('sea', 1),
        },
        {
          layout: 'SOLIDCOLOR_VIDEO',
          cardTitle: 'Let your eyes rest',
          cardText: '<p>Follow the boat, or the waves, or neither. When a thought comes, let it sail on.</p>',
          imageUrl: picture('dusk', 1),
          imageAltText: 'Evening light on calm water',
          buttonText: 'Watch',
          layoutAttributes: { backgroundcolor: 'blue' },
        },
      ],
    },
    {
      type: 'INFOCARD',
      label: 'Try',
      name: 'Three things you can hear',
      infoCards: [
        {
          layout: 'MINDFUL_INTRO',
          cardTitle: 'Three things you can hear',
          cardText: '<p>Stay where you are. You only need your ears.</p>',
          imageUrl: picture('rain', 1),
        },
        {
          layout: 'SOLIDCOLOR',
          cardTitle: 'Something far away',
          cardText: '<p>A car, a bird, a neighbor’s door. Wait until you have it.</p>',
          buttonText: 'I hear it',
          layoutAttributes: { backgroundcolor: 'blue' },
        },
        {
          layout: 'SOLIDCOLOR',
          cardTitle: 'Something near',
          cardText: '<p>A clock, the fridge, the rain on the window.</p>',
          buttonText: 'I hear it',
          layoutAttributes: { backgroundcolor: 'purple' },
        },
        {
          layout: 'SOLIDCOLOR',
          cardTitle: 'Something you make yourself',
          cardText: '<p>Your breath. Your sleeve. There is always one.</p>',
          buttonText: 'I hear it',
          layoutAttributes: { backgroundcolor: 'green' },
        },
        {
          layout: 'ANXIETY',
          cardTitle: 'That was a pause',
          cardText: '<p>It counts, however short it was. You can have another one on the bus.</p>',
          imageUrl: picture('room', 2),
          buttonText: 'Done',
        },
      ],
    },
    {
      type: 'ACTIVITY',
      activityId: activityNamed('COMPLETED_ANXIETY_CALMING_STRATEGY_WIZARD')!.id,
      label: 'Try',
      name: 'Choose what calms you',
    },
  ],
}
