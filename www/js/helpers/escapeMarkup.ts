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
