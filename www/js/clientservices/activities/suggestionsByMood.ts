/*
 * Lists, for seven moods, what each tool may suggest, and finds the list that belongs to a mood's
 * name. The short constants are the building blocks of the tables, and suggestions() turns them
 * and the space-separated names into one table per mood. The tables are shared by everyone who
 * reads them, so a caller that wants to narrow one has to work on a copy.
 */
import type { SuggestedActivity } from './suggestions.ts'

/**
 * The id is the habit that a rating is later compared with; the key only chooses the text.
 */
const habit = (id: number, key: string) => ({ id, display: `SUGGESTED_ACTIVITY_${key}` })
/**
 * Has no id, so a goal suggestion cannot be matched with a finished activity by name.
 */
const goal = (key: string) => ({ display: key })

const walk = habit(3, 'GO_FOR_A_WALK')
/**
 * Shares habit 3 with the walk, as hobby shares 13 with music. One rating of the habit therefore
 * rules out both.
 */
const exercise = habit(3, 'GET_SOME_EXERCISE')
const outdoors = habit(8, 'OUTDOORS')
const sleep = habit(2, 'SLEEP')
const eat = habit(4, 'EAT')
const family = habit(9, 'FAMILY')
const friends = habit(10, 'FRIENDS')
const music = habit(13, 'MUSIC')
const hobby = habit(13, 'HOBBY')

const anyGoal = goal('SUGGESTED_ACTIVITY_ANY_GOALS')
const goalAlone = goal('SUGGESTED_ACTIVITY_NON_SOCIAL_GOALS')
const goalWithOthers = goal('SUGGESTED_ACTIVITY_SOCIAL_GOALS')
const dailyChallenge = goal('SET_A_DAILY_CHALLENGE')

/** Names of activities without their COMPLETED_. */
const named = (names: string) => names.split(' ').map((name) => ({ id: `COMPLETED_${name}` }))

/**
 * Names are split at single spaces and get their prefix in named(), so 'RETHINK JOURNAL' gives
 * COMPLETED_RETHINK and COMPLETED_JOURNAL. The compiler cannot check them against the catalogue.
 */
function suggestions(
  relax: string,
  habits: SuggestedActivity[],
  thoughts: string,
  goals: SuggestedActivity[],
): SuggestionTable {
  // The same single entry for each mood, so once it is done there is nothing to replace it with.
  const hope = [{ id: 'ADD_PICTURE_TO_HOPE_FEED' }]
  return { relax: named(relax), habits, thoughts: named(thoughts), goals, hope }
}

export type SuggestionTable = Record<'relax' | 'habits' | 'thoughts' | 'goals' | 'hope', SuggestedActivity[]>
/**
 * Taken from the keys of the table, so a new mood there extends this type by itself.
 */
export type MoodLevel = keyof typeof suggestionsByMood

/** What each tool may suggest, from the heaviest mood to the lightest. */
export const suggestionsByMood = {
  awful: suggestions(
    'MOTIVATION MINDFUL_BREATHE ANGER PANIC_EMERGENCY CALM_BREATHE MINDFUL_SENSES',
    [walk, friends, family, music],
    'RETHINK EVIDENCE_THOUGHT_RECORD',
    [goalAlone, anyGoal, dailyChallenge],
  ),
  bad: suggestions(
    'MINDFUL_THOUGHTS DEFUSION BECOMING_THE_TREE MINDFUL_BREATHE SELF_COMPASSION MUSCLE_RELAXATION',
    [outdoors, exercise, hobby],
    'RETHINK BLAME_THOUGHT_RECORD',
    [goalWithOthers, dailyChallenge, anyGoal],
  ),
  notgood: suggestions(
    'CALM_BREATHE DIFFICULT_EXPERIENCE SELF_COMPASSION CULTIVATING_RESILIENCE GRATITUDE BREATHING MINDFUL_THOUGHTS',
    [sleep, hobby, eat],
    'ABC_THOUGHT_RECORD',
    [goalWithOthers, dailyChallenge, anyGoal],
  ),
  okay: suggestions(
    'MINDFUL_PRESENCE CALM_MIND EMPATHY CALM_BREATHE POSITIVE_VISUALIZATION UNGUIDED_MEDITATION BECOMING_THE_TREE BREATHING MINDFUL_EMOTIONS',
    [hobby, exercise, sleep, outdoors],
    'TRAPS_THOUGHT_RECORD RETHINK POSITIVITY_JOURNAL JOURNAL',
    [goalWithOthers, anyGoal, dailyChallenge, goalAlone],
  ),
  good: suggestions(
    'POSITIVE_VISUALIZATION MINDFUL_SENSES MINDFUL_BODY_SCAN MUSCLE_RELAXATION BREATHING MOTIVATION EMPATHY',
    [walk, exercise, hobby],
    'JOURNAL ABC_THOUGHT_RECORD GRATITUDE_JOURNAL',
    [goalAlone, dailyChallenge, anyGoal],
  ),
  verygood: suggestions(
    'GRATITUDE MINDFUL_PRESENCE POSITIVITY UNGUIDED_MEDITATION EMPATHY BECOMING_THE_TREE',
    [outdoors, hobby, walk],
    'POSITIVITY_JOURNAL ABC_THOUGHT_RECORD GRATITUDE_JOURNAL',
    [anyGoal, dailyChallenge, goalWithOthers],
  ),
  great: suggestions(
    'MINDFUL_WALK POSITIVITY GRATITUDE MINDFUL_SENSES POSITIVE_VISUALIZATION UNGUIDED_MEDITATION',
    [exercise, friends, family, eat],
    'POSITIVITY_JOURNAL ABC_THOUGHT_RECORD BELIEFS_THOUGHT_RECORD GRATITUDE_JOURNAL',
    [anyGoal, dailyChallenge, goalWithOthers],
  ),
}

/** By the English name of the mood. Without a mood today, the lightest counts. */
export function moodLevelOf(mood: string): MoodLevel {
  // Only the first space is removed, which is enough for 'Very Good' to become 'verygood'.
  const level = mood.toLowerCase().replace(' ', '')
  // Looks at the table's own keys only, so a word such as 'constructor' is not taken for a mood.
  // Empty or unknown text gives great.
  return Object.hasOwn(suggestionsByMood, level) ? (level as MoodLevel) : 'great'
}
