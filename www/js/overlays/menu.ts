import type { SheetChoice } from './views.ts'

export interface MenuChoice extends SheetChoice {
  run(): unknown
}

/** Options for a sheet whose choices say what they do. Those that do not apply may be false. */
export function menu(choices: readonly (MenuChoice | false)[]) {
  const buttons = choices.filter((choice) => choice !== false)
  return { buttons, buttonClicked: (index: number) => void buttons[index]!.run() }
}
