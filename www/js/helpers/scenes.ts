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

/**
 * The address of a picture for what has none of its own: that of a topic, or, in a list, the one for a
 * place, so that eight in a row differ.
 */
export function sceneFor(pick: keyof typeof BY_TOPIC | number): string {
  return typeof pick === 'number' ? Object.values(scenes)[pick % 8]! : BY_TOPIC[pick]
}
