/** An option of a select list. `checked` is written in the parent's own records. */
export interface Option {
  checked?: boolean
  /** Handled by the parent, for instance to type an answer of one's own. */
  isCustom?: boolean
}

export const chosen = <T extends Option>(options: T[]) => options.filter((option) => option.checked)

/** Single choice: the first chosen option stays. */
export function keepFirst(options: Option[]) {
  for (const option of chosen(options).slice(1)) option.checked = false
}

/** Single choice: `keepsChoice` lets a tap on the chosen option leave it chosen. */
export function chooseOne(options: Option[], tapped: Option, keepsChoice = false) {
  const wasChecked = !!tapped.checked
  for (const option of chosen(options)) option.checked = false
  tapped.checked = keepsChoice || !wasChecked
}

/** Many choices. `isClear` knows the option that means none of the others; answers whether it was just chosen. */
export function chooseAnother<T extends Option>(options: T[], tapped: T, isClear: (option: T) => boolean) {
  tapped.checked = !tapped.checked
  const clears = isClear(tapped)
  if (!clears || tapped.checked) {
    for (const option of chosen(options)) if (isClear(option) !== clears) option.checked = false
  }
  return clears && tapped.checked
}
