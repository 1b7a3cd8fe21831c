import DOMPurify from 'dompurify'

const escapes: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

/** For values from the member or the server that are put into markup. */
export function escapeMarkup(text: string) {
  return text.replace(/[&<>"']/g, (character) => escapes[character]!)
}

/** All markup goes through here before it is shown: formatting, pictures and links stay, nothing can act. */
export function cleanMarkup(markup: string) {
  return DOMPurify.sanitize(markup, {
    USE_PROFILES: { html: true, svg: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea'],
    FORBID_ATTR: ['style'],
  })
}
