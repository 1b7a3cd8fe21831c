import { toRaw } from 'vue'
import type { SubGoal } from '../goals/goal.ts'
import type { GroupPostData } from './groups.ts'

/** What hangs on a post: the values of its rows, by their names. */
export type PostData = Partial<Record<string, string>>

/** Each post's own, by its id. */
export type PostDataObjects = Record<string, PostData>

/** A later row replaces the value of an earlier one. */
export function mergePostData(
  objects: PostDataObjects,
  rows: readonly (GroupPostData & { postId: number })[] = [],
) {
  for (const { postId, name, value } of rows) (objects[postId] ??= {})[name] = value
}

export const isPostType = (data: PostData | undefined, type: 'Mood' | 'Thought' | 'Experiment' | 'Image') =>
  data?.type === type

export const getImagePostSrc = (data?: PostData) => (isPostType(data, 'Image') ? data?.url : undefined)

const steps = new WeakMap<PostData, Partial<SubGoal>>()

/** The step that somebody has shared with the post. Without one, or when it cannot be read, an empty record. */
export function getExperiment(data?: PostData): Partial<SubGoal> {
  if (!data || !isPostType(data, 'Experiment')) return {}
  const known = steps.get(toRaw(data))
  if (known) return known
  const step = parsed(data.data)
  steps.set(toRaw(data), step)
  return step
}

function parsed(text = ''): Partial<SubGoal> {
  try {
    return (JSON.parse(text) as Partial<SubGoal> | null) ?? {}
  } catch {
    return {}
  }
}
