/** How the count of days in a row goes on when the member does something today. Days are day strings. */
export function nextStreak(today: string, lastDay?: string, count?: string) {
  const days = lastDay ? (Date.parse(today) - Date.parse(lastDay)) / 86_400_000 : Infinity
  if (days > 1) return '1'
  return days === 1 ? String((parseInt(count ?? '', 10) || 0) + 1) : count
}
