// Heavy: import this file only from screens that load later.
import 'linkify-plugin-mention'
import { tokenize } from 'linkifyjs'
import { escapeMarkup } from './escapeMarkup.ts'

/**
 * The member's text as markup in which web addresses, e-mail addresses and mentions stand out. With a list
 * of members, only their mentions do. Whoever shows it opens the links outside the app.
 */
export function linkifyString(text: string, mentionableUsers?: { nickname: string }[]) {
  const isMentionable = (name: string) =>
    !mentionableUsers || mentionableUsers.some(({ nickname }) => nickname === name)

  return tokenize(text)
    .map((token) => {
      const written = escapeMarkup(token.toString())
      if (token.t === 'mention')
        return isMentionable(token.toString().slice(1))
          ? `<span class="linkified-mention">${written}</span>`
          : written
      return token.isLink ? `<a href="${escapeMarkup(token.toHref())}">${written}</a>` : written
    })
    .join('')
}
