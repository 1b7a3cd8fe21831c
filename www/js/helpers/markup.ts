import DOMPurify from 'dompurify'

/** All markup goes through here before it is shown: formatting, pictures and links stay, nothing can act. */
export function cleanMarkup(markup: string) {
  return DOMPurify.sanitize(markup, {
    USE_PROFILES: { html: true, svg: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea'],
    FORBID_ATTR: ['style'],
  })
}
