import type { Agreement } from '../../www/js/clientservices/careTeam/agreement.ts'
import { harbourBooks, stillwaterCare } from './organizations.ts'

const paragraphs = (text: string) =>
  text
    .trim()
    .replace(/[^\n]+/g, '<p>$&</p>')
    .replaceAll('\n', '')

/** In the order in which they are shown. */
export const agreementTexts: (Agreement & { organizationId: number })[] = [
  {
    id: 7201,
    organizationId: stillwaterCare.id,
    name: 'Your therapy',
    description: 'How you work together, and what stays between you.',
    agreementText: paragraphs(`
You work with a licensed therapist of our practice. Together you decide what you work on, and how fast.
What you say stays between the two of you. There are two exceptions: when somebody’s life is in danger, and when a court orders it. Your therapist tells you first wherever that is possible.
Therapy can stir things up. Some days after a session may feel heavier. Please say so: it helps your therapist to help you.
Your therapist reads messages on working days. In an emergency, call 911, or 988 for the crisis line.
You can stop at any time, and you don’t have to give a reason.`),
  },
  {
    id: 7202,
    organizationId: stillwaterCare.id,
    name: 'Your health records',
    description: 'Who reads them, and how long we keep them.',
    agreementText: paragraphs(`
Your therapist keeps notes of your sessions. Nobody reads them but your therapist and a colleague who stands in when your therapist is ill.
In this app, your therapist sees what you share with your care team, such as your questionnaires and the tasks you were given. Your journal and your thoughts stay yours.
The law asks us to keep health records for seven years after your last session. Then we delete them.
You can ask for a copy of your records, or for a correction, whenever you like.`),
  },
  {
    id: 7203,
    organizationId: stillwaterCare.id,
    name: 'Sessions by video',
    description: 'What to know before we meet on screen.',
    agreementText: paragraphs(`
You can meet your therapist by video, from any place where you can talk freely.
Nobody records the session: not we, and not you.
If the connection breaks, your therapist calls you on the phone.
At the start of each session, your therapist asks where you are, to be able to send help if you ever need it.`),
  },
  {
    id: 7101,
    organizationId: harbourBooks.id,
    name: 'Your coaching',
    description: 'What a coach does with you, and what a therapist is for.',
    agreementText: paragraphs(`
A coach helps you with everyday things: rest, stress, habits, a difficult week. Coaching is part of your job benefits and costs you nothing.
A coach is no therapist, and makes no diagnoses. If you need more, your coach helps you find it.
You can pause, change your coach or stop whenever you like.`),
  },
  {
    id: 7102,
    organizationId: harbourBooks.id,
    name: 'What your employer sees',
    description: 'Numbers, never names.',
    agreementText: paragraphs(`
Your employer learns how many people use coaching in a year. Nothing else.
Nobody at work learns that you have a coach, what you write or what you talk about.`),
  },
]
