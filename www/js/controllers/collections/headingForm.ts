const SIZES: Record<string, string> = { H1: 'large', H2: 'medium', H3: 'small', H4: 'xsmall' }

/** How large a heading of a collection is, and where it stands among the others: "H2" is medium, at level 2. */
export const headingForm = (fontSize = '') => ({
  size: SIZES[fontSize] ?? 'large',
  level: Number.parseInt(fontSize.slice(1), 10) || 1,
})
