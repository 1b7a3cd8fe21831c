import { picture } from '../../pictures/pictures.ts'
import type { Day } from '../journey.ts'
import { mediaAddress } from '../media.ts'

export const firstPause: Day = {
  name: 'A first pause',
  byline: 'Why a mind gets busy, and why yours is fine',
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
            '<p>Even when it feels like a tangle. This takes three minutes, and you can stop at any time.</p>',
          layoutAttributes: { backgroundcolor: 'yellow' },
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
          layoutAttributes: { textalign: 'center', backgroundcolor: 'blue' },
        },
        {
          layout: 'ANXIETY',
          cardTitle: 'Either answer is fine',
          cardText:
            '<p>Minds do this many times a day. Over the next few days you will learn to <b>notice</b> it, to <b>slow it down</b>, and to choose what you do next.</p>',
          imageUrl: picture('dawn', 2),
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
}
