import { activityNamed } from '../../activities/catalogue.ts'
import { picture } from '../../pictures/pictures.ts'
import type { Day } from '../journey.ts'
import { mediaAddress } from '../media.ts'

export const lookingBack: Day = {
  name: 'Looking back',
  byline: 'You have come further than it feels',
  backgroundImageUrl: picture('dusk'),
  activities: [
    {
      type: 'AUDIO',
      label: 'Listen',
      name: 'What stays',
      url: mediaAddress('lesson-what-stays.mp3'),
      lessonKey: 'LESSON_WHAT_STAYS',
      infoCards: [
        {
          layout: 'SOLIDCOLOR_AUDIO',
          cardTitle: 'What stays',
          cardText: '<p>Make yourself comfortable. There is nothing new to learn today.</p>',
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
        {
          layout: 'ANXIETY_SMART_GOAL_DISPLAY',
          cardTitle: 'This is what you wrote',
          cardText: '<p>Some days ago, in your own words:</p>',
          layoutAttributes: { backgroundcolor: 'yellow' },
        },
        {
          layout: 'TEXT_INPUT',
          cardTitle: 'What has changed since then?',
          cardText: '<p>Small things count. So does “nothing yet”.</p>',
          buttonText: 'Save',
          layoutAttributes: { textinputlabel: 'SMART_GOAL_REFLECTION_LABEL' },
        },
      ],
    },
    { type: 'MOOD', label: 'Check in', name: 'How are you, after these days?' },
  ],
}
