/** The fields in which a record is another than before, as they are now. */
export function changesOf<Item extends object>(before: Item, now: Item): Partial<Item> {
  const hasChanged = ([field, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(before[field as keyof Item])
  return Object.fromEntries(Object.entries(now).filter(hasChanged)) as Partial<Item>
}
