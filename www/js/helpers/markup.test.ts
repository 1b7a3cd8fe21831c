// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { escapeMarkup } from './escapeMarkup.ts'
import { cleanMarkup, cleanMemberMarkup } from './markup.ts'

// A row with `undefined` as its second entry takes the default of `cleaned`, the markup itself,
// and so expects it back unchanged.
it.each([
  ['<b>kept</b> <a name="VideoLink">film</a>', '<b>kept</b> <a name="VideoLink">film</a>'],
  ['<a id="privacy-policy-link" href="https://example.org/">policy</a>', undefined],
  ['<i class="icon" aria-hidden="true"></i>', undefined],
  [
    'Tap <svg viewBox="0 0 24 24" stroke="currentColor"><path d="M4 4h16"></path></svg> to explore',
    undefined,
  ],
  ['<svg><script>steal()</script><a href="javascript:steal()"></a></svg>', '<svg><a></a></svg>'],
  ['<img src="x" onerror="steal()">', '<img src="x">'],
  ['<a href="javascript:steal()">link</a>', '<a>link</a>'],
  ['<p style="position:fixed">over</p><style>p{}</style><script>steal()</script>', '<p>over</p>'],
  ['<form action="https://example.org"><input name="password">Sign in</form>', 'Sign in'],
])('cleans %s', (markup, cleaned = markup) => {
  expect(cleanMarkup(markup)).toBe(cleaned)
})

// The class of a mention is the one class that stays; `p-button` goes with the other attributes.
// Pictures and videos go whole, since they would load by themselves. `tel:911` and `/app/settings`
// do not begin with http, https or mailto, so those links lose their `href` but keep their text.
it.each([
  ['<p>A <b>good</b> <span class="linkified-mention">@Robin</span></p>', undefined],
  ['<a href="https://example.org/?a=1&amp;b=2">link</a>', undefined],
  [
    '<img src="https://example.org/seen.gif"><video autoplay src="https://example.org/a.mp4"></video>read',
    'read',
  ],
  [
    '<p class="p-button" id="app" data-a="1" aria-hidden="true" background="//example.org/a">text</p>',
    '<p>text</p>',
  ],
  ['<a href="tel:911">call</a><a href="/app/settings">go</a>', '<a>call</a><a>go</a>'],
  ['<svg><image href="https://example.org/seen.svg"/></svg><iframe src="//example.org"></iframe>', ''],
])('leaves only formatting and links of what a member wrote: %s', (markup, cleaned = markup) => {
  expect(cleanMemberMarkup(markup)).toBe(cleaned)
})

it('escapes a text so that it shows as it was written', () => {
  // Holds all five characters that are escaped, and an `&amp;` that would come back as a bare `&`
  // if its ampersand were left alone.
  const written = `<b title="x" id='y'>Tom & Jerry</b> &amp;`
  const element = document.createElement('p')
  // Quotes matter inside the attribute, angle brackets between the tags; one escaped form has to
  // serve both.
  element.innerHTML = `<i title="${escapeMarkup(written)}">${escapeMarkup(written)}</i>`
  expect(element.textContent).toBe(written)
  expect(element.querySelector('i')!.title).toBe(written)
})
