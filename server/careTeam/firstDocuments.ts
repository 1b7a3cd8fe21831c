import type { NewDocument } from './documents.ts'

/** What Ines and Noa have written down for the sample member. */
export const firstDocuments: NewDocument[] = [
  {
    documentType: 'CARE_PLAN',
    daysAgo: 40,
    isViewed: true,
    title: 'Your care plan',
    paragraphs: [
      'Dear Robin,',
      'this is what we agreed on in our first talks, in your words wherever I could keep them.',
      'What you want: to sleep through most nights again, and to say yes to friends without planning the way out first.',
      'What we try: one small step a week that you choose yourself, slow breathing before bed, and a thought record whenever a worry comes back for the third time.',
      'How we will know: you rate your mood on most days, and we look at the curve together once a month.',
      'Nothing here is a test. If a week does not work out, that is something to talk about, not to make up for.',
      'Ines Duarte',
    ],
  },
  {
    documentType: 'SESSION_NOTES',
    daysAgo: 6,
    title: 'Notes from our last session',
    paragraphs: [
      'We talked about Sunday evenings, and how the week begins in your head before it begins.',
      'You found out that the worry is loudest while you sit still, and that it lets go when your hands are busy.',
      'To try until next time: on Sunday at six, cook something that takes an hour. The phone stays in the hall.',
      'A thought to keep: “I have got through every Monday so far.”',
      'Ines Duarte',
    ],
  },
  {
    documentType: 'WORKSHEET',
    daysAgo: 2,
    title: 'Three good minutes',
    paragraphs: [
      'For one week, write down each evening:',
      '1. One moment today that was all right, or better.',
      '2. What you did that helped it happen, however small.',
      '3. Who should know about it.',
      'Bring the page along, or just tell me about your favorite. How does that sound?',
      'Noa Lindgren',
    ],
  },
]
