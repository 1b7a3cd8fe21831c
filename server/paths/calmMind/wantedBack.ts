import { activityNamed } from '../../activities/catalogue.ts'
import { picture } from '../../pictures/pictures.ts'
import type { Day } from '../journey.ts'
import { mediaAddress } from '../media.ts'

export const wantedBack: Day = {
  name: 'What you want back',
  byline: 'Worry takes up room. What would you put there instead?',
  backgroundImageUrl: picture('noon'),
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
          cardText: '<p>Tight thoughts sit in tight shoulders. Loosen these first.</p>',
          imageUrl: picture('sea', 2),
        },
      ],
    },
    {
      type: 'ACTIVITY',
      activityId: activityNamed('COMPLETED_ANXIETY_YOUR_ANXIETY_GOALS')!.id,
      label: 'Write',
      name: 'Your goal for this journey',
      infoCards: [
        {
          layout: 'ANXIETY_INTRO',
          cardTitle: 'What would you like to have again?',
          cardText:
            '<p>Worry takes things away without asking. A quiet evening, a friend, a walk after dark. Choose one.</p>',
        },
        {
          layout: 'TEXT_INPUT',
          cardTitle: 'In your own words',
          cardText: '<p>What do you miss? One thing is enough.</p>',
          layoutAttributes: { textinputlabel: 'SMART_GOAL_LABEL', helptextbottom: 'SMART_GOAL_PRIVATE' },
        },
        {
          layout: 'TEXT_INPUT',
          cardTitle: 'Make it easy to begin',
          cardText:
            '<p>Add how often, and until when. “Lunch with Maya every second Friday until spring” is easier to begin than “see more people”.</p>',
          buttonText: 'Save my goal',
          layoutAttributes: { textinputlabel: 'SMART_GOAL_LABEL' },
        },
      ],
    },
    {
      type: 'INFOCARD',
      label: 'Try',
      name: 'Leave it in sight',
      infoCards: [
        {
          layout: 'DEFAULT',
          cardText:
            '<h2>Leave it in sight</h2><p>Write your goal on a slip of paper. Put it where you will come across it: in your wallet, at the mirror, under the kettle.</p><p>You need not do anything about it today.</p>',
          buttonText: 'Done',
        },
      ],
    },
  ],
}
