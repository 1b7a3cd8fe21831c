import type { HomeworkRequest } from '../activities/homeworkRequest.ts'

/** What is still to be done, the newest first. */
export function openHomework(requests: readonly HomeworkRequest[]) {
  return requests
    .filter(({ finishedAt }) => !finishedAt)
    .sort((one, other) => Number(one.requestDate ?? 0) - Number(other.requestDate ?? 0))
    .reverse()
}

/** Anything of its category will do. */
export const asksForAnything = ({ activityCategory, auxiliaryId, activityId }: HomeworkRequest) =>
  !!activityCategory && !auxiliaryId && !activityId
