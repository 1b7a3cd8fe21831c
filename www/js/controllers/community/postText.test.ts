import { expect, it } from 'vitest'
import { getPostTitle, WHOLE_TITLE_LENGTH, withVideoLinks } from './postText.ts'

const a = (length: number) => 'a'.repeat(length)
const markupOf = (title: string, creatorId = 7) => getPostTitle({ title, creatorId }, 140)

it.each([
  ['whole up to the limit', a(140), a(140)],
  ['cut at the limit where no word ends', a(141), `${a(140)}...`],
  ['cut behind the word that reaches it', `${a(150)} more`, `${a(150)}...`],
  ['never with four dots', `${a(139)}. more`, `${a(139)}...`],
  ['with markup as text, links and mentions', '<b>@ann https://a.example', ''],
])('shows a post %s', (_, title, shown) => {
  const markup = markupOf(title)
  if (shown) return expect(markup).toBe(shown)
  expect(markup).toContain('&lt;b&gt;<span class="linkified-mention">@ann</span>')
  expect(markup).toContain('<a href="https://a.example">')
})

it('promises nothing behind a post on its own screen', () => {
  const post = { title: `${a(512)} more`, creatorId: 7 }
  expect(getPostTitle(post, WHOLE_TITLE_LENGTH)).toBe(a(512))
  expect(getPostTitle(post, 140)).toBe(`${a(512)}...`)
})

it('shows another text after a change of the same post', () => {
  const post = { title: 'Before', creatorId: 7 }
  expect(getPostTitle(post)).toBe('Before')
  post.title = 'After'
  expect(getPostTitle(post)).toBe('After')
})

it('makes a film that an automated message names a link', () => {
  expect(
    withVideoLinks(markupOf('<b>Look:</b> {{link id=42}}the lake{{/link}}, {{link id=x}}no{{/link}}', 0)),
  ).toBe('<b>Look:</b> <a name="VideoLink" href="#42">the lake</a>, {{link id=x}}no{{/link}}')
})
