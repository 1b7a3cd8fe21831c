/*
 * Drives the app in a WebKit engine as one long journey of a new member: sign-in, the four tabs, a
 * reload, a picture for the hope board and a document. The steps in the page go through the one
 * `webkit` session and address elements by XPath; Playwright supplies the runner, the base address
 * and the assertions. The order matters: the recorder of errors is put on `window` before the
 * sign-in and must be read before the reload, which throws it away. The session ends in `finally`,
 * whichever step fails.
 */
import { expect } from '@playwright/test'
import { newMember } from '../support/server.ts'
import { test } from '../support/test.ts'
import { WebKit } from '../support/webkit.ts'

const button = (name: string) => `//button[normalize-space()="${name}"]`
const tab = (name: string) => `//button[@role="tab"][contains(., "${name}")]`
const text = (words: string) => `//*[text()="${words}"]`

/**
 * Each label of a tab leads to words that must be the whole of a text node on its screen. The tabs
 * are opened in this order, so Community is the last one, and its words are looked for again after
 * the reload.
 */
const TABS = {
  Explore: 'New for you',
  'Care team': 'For you',
  Me: 'Add your mood',
  Community: 'A good place to begin',
}

/**
 * No matter of the app's: the codecs of its films come in packages of their own, and on a busy machine a size is
 * followed one frame later.
 */
const NOTICES = ['MediaError', 'ResizeObserver loop']

test('in the engine of iPhones a member signs in, opens every tab, is still there after a reload, looks for a picture, and reads a document', async ({
  baseURL,
}) => {
  if (!WebKit.isInstalled)
    console.log('Without the packages webkit2gtk-driver and xvfb, nothing is tried in WebKit.')
  test.skip(!WebKit.isInstalled)
  test.slow()
  const { email, password } = await newMember({ hasDocuments: true })
  const webkit = await WebKit.start()
  try {
    await webkit.open(baseURL!)
    await webkit.run(`
      window.errors = []
      const note = (...what) => errors.push(what.map((one) => one?.stack ?? String(one)).join(' '))
      window.addEventListener('error', ({ message }) => note(message))
      window.addEventListener('unhandledrejection', ({ reason }) => note(reason))
      console.error = note`)
    await webkit.click(button('I have an account'))
    await webkit.fill('//input[@type="email"]', email)
    await webkit.fill('//input[@type="password"]', password)
    await webkit.submit('//input[@type="password"]')
    await webkit.click(button('Not right now'))

    for (const [name, words] of Object.entries(TABS)) {
      await webkit.click(tab(name))
      await webkit.find(text(words))
    }
    await webkit.click(button('OK, got it'))
    expect(await webkit.roleOf('//ul[li]')).toBe('list')
    const heights = `return [...document.querySelectorAll('ul > li')].map((row) => row.offsetHeight)`
    // The set reduces all rows to their distinct heights. An empty list fails as well, since an
    // empty set is not the set of 96.
    expect(new Set(await webkit.run<number[]>(heights))).toEqual(new Set([96]))
    const errors = await webkit.run<string[]>('return errors')
    expect(errors.filter((error) => !NOTICES.some((notice) => error.includes(notice)))).toEqual([])
    await webkit.reload()
    await webkit.find(text(TABS.Community))

    // This engine opens a chooser only within the tap. Here it closes by itself, and then the words can be sent.
    await webkit.run(`location.hash = '/app/feed'`)
    await webkit.click(button('OK, got it'))
    await webkit.click(button('Add to your hope board'))
    await webkit.click(button('Add words or a picture'))
    await webkit.click(button('Add a picture'))
    await webkit.click(button('Choose from your pictures'))
    await webkit.fill('//textarea', 'Miso')
    await webkit.click(button('Put it on my board'))
    await webkit.find('//article[contains(., "Miso")]')
    await webkit.run(`location.hash = '/app/home'`)

    // This engine opens no window once the server has been asked.
    await webkit.click(tab('Care team'))
    await webkit.click('//button[contains(@aria-label, "Your documents")]')
    await webkit.click('//button[contains(@aria-label, "Notes from your session")]')
    // The PDF takes the place of the page in the same session, and loading it takes a while, so
    // the type is asked for repeatedly.
    await expect.poll(() => webkit.run('return document.contentType')).toBe('application/pdf')
  } finally {
    await webkit.end()
  }
})
