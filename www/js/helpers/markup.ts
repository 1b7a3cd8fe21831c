import DOMPurify, { type DOMPurify as Cleaner } from 'dompurify'

/** All markup goes through here before it is shown: formatting, pictures and links stay, nothing can act. */
export function cleanMarkup(markup: string) {
  return DOMPurify.sanitize(markup, {
    USE_PROFILES: { html: true, svg: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea'],
    FORBID_ATTR: ['style'],
  })
}

let memberCleaner: Cleaner | undefined

/**
 * For what other members write: plain formatting and links. Anything that loads by itself would tell its author
 * who reads it, and when.
 */
export function cleanMemberMarkup(markup: string) {
  memberCleaner ??= newMemberCleaner()
  return memberCleaner.sanitize(markup, {
    ALLOWED_TAGS: [
      'a',
      'b',
      'blockquote',
      'br',
      'em',
      'i',
      'li',
      'ol',
      'p',
      's',
      'span',
      'strong',
      'u',
      'ul',
    ],
    ALLOWED_ATTR: ['class', 'href'],
    ALLOWED_URI_REGEXP: /^(https?|mailto):/i,
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
  })
}

function newMemberCleaner() {
  const cleaner = DOMPurify(window)
  // Others would let a post look like a part of the app.
  cleaner.addHook('uponSanitizeAttribute', (_element, attribute) => {
    if (attribute.attrName === 'class') attribute.keepAttr = attribute.attrValue === 'linkified-mention'
  })
  return cleaner
}
