import breath from '../../img/scenes/breath.svg?no-inline'
import dawn from '../../img/scenes/dawn.svg?no-inline'
import dusk from '../../img/scenes/dusk.svg?no-inline'
import forest from '../../img/scenes/forest.svg?no-inline'
import night from '../../img/scenes/night.svg?no-inline'
import noon from '../../img/scenes/noon.svg?no-inline'
import rain from '../../img/scenes/rain.svg?no-inline'
import room from '../../img/scenes/room.svg?no-inline'
import sea from '../../img/scenes/sea.svg?no-inline'

/** In an order in which neighbours look least alike. */
export const scenes = { dawn, forest, dusk, noon, night, sea, room, rain }

const BY_TOPIC = {
  mood: dawn,
  goals: noon,
  people: dusk,
  sleep: night,
  thoughts: rain,
  calming: forest,
  breathing: breath,
  care: room,
}

/** Where the eye goes, from the left, when a narrow picture shows only a part of the scene. */
const FOCUS: Partial<Record<string, string>> = { [noon]: '75%', [night]: '60%', [sea]: '40%' }

export const focusOf = (address: string) => FOCUS[address] ?? '50%'

/** In place of a picture that cannot be fetched: the scene that its address names, or always the same other one. */
export function sceneInPlaceOf(address: string): string {
  const named = Object.entries(scenes).find(([name]) => address.includes(`/${name}/`))
  const sum = [...address].reduce((total, letter) => total + letter.charCodeAt(0), 0)
  return named?.[1] ?? sceneFor(sum)
}

/**
 * The address of a picture for what has none of its own: that of a topic, or, in a list, the one for a
 * place, so that eight in a row differ.
 */
export function sceneFor(pick: keyof typeof BY_TOPIC | number): string {
  return typeof pick === 'number' ? Object.values(scenes)[pick % 8]! : BY_TOPIC[pick]
}
