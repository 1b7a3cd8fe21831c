/** The prefix with the next free number: also after titles that only contain it, such as "My Journal 7". */
export function nextTitle(prefix: string, titles: readonly string[]) {
  const numbers = titles
    .filter((title) => title.replace(/\s/g, ' ').includes(`${prefix} `))
    .map((title) => parseInt(title.split(' ').at(-1)!, 10))
    .filter((number) => !Number.isNaN(number))
  return `${prefix} ${Math.max(0, ...numbers) + 1}`
}
