import own from '../../img/icon.svg?no-inline'

// Both take what `getAvatarCharacter` answers: a letter, the name of somebody on our staff, or an address.

export function authorPicture(character: string) {
  if (character === 'hollbrin') return own
  return /^[a-z]$/.test(character) ? `img/avatar/${character}.svg` : character
}

export const authorName = (character: string) => character.charAt(0).toUpperCase() + character.slice(1)
