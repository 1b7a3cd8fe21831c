import { en } from './texts/en.ts'
import { es } from './texts/es.ts'
import { fr } from './texts/fr.ts'
import { pt } from './texts/pt.ts'
import { pt_BR } from './texts/pt_BR.ts'

/** Statements that all have the same answers, scored from 0 up. */
export interface ScaleTexts {
  name: string
  intro: string
  instructions: string
  options: string[]
  items: string[]
  /** From the lowest scores to the highest. */
  levels: string[]
  /** What each score is about, by its name. */
  about: Record<string, string>
}

/** The published ones in their published wording. */
export interface QuestionnaireTexts {
  dass: ScaleTexts & { lastPart: string }
  phq9: ScaleTexts
  sleep: {
    name: string
    intro: string
    instructions: string
    rested: string
    restedOptions: string[]
    nights: string
    nightsLabel: string
    causesInstructions: string
    causes: string
    /** The app joins the chosen ones with commas: none of them has one. */
    causeOptions: string[]
    about: string
  }
  rating: { name: string; intro: string; question: string; options: string[] }
  checkin: string
}

const languages: Partial<Record<string, QuestionnaireTexts>> = { en, es, fr, pt, pt_BR }

export const textsIn = (language: string) => languages[language] ?? en
