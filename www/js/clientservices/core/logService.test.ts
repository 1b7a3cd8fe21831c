import { expect, it, vi } from 'vitest'
import { reportCaught } from '../../foundation/errors.ts'
import { service } from '../../foundation/reactive.ts'
import { LogService } from './logService.ts'
import { transform } from './stackFrames.ts'

it('hands caught errors to the reporter, with personal fields masked and the member named by id', () => {
  const reporter = { configure: vi.fn(), error: vi.fn() }
  const log = service(LogService)
  log.init({ scrubFields: ['diary'] }, reporter)
  const settings = reporter.configure.mock.lastCall![0] as { scrubFields: string[] }
  expect(settings.scrubFields.slice(0, 2)).toEqual(['diary', 'email'])

  const error = new Error('broken')
  reportCaught(error, 'while saving')
  expect(reporter.error).toHaveBeenCalledWith(error, { cause: 'while saving' })

  log.setUser({ id: 7, email: 'a@b.example' } as { id: number })
  log.setUser({})
  expect(reporter.configure).toHaveBeenLastCalledWith({ person: { id: 7 } })
})

const android = 'https://sources.tarnwick.example/android'
const ios = 'https://sources.tarnwick.example/ios'

it.each([
  ['https://localhost/js/a/b.js', `${android}/a/b.js`],
  ['https://localhost/lib/c.js', `${android}/lib/c.js`],
  ['capacitor://localhost/js/a.js', `${ios}/a.js`],
  ['capacitor://localhost/', `${ios}/index.html`],
  ['capacitor://localhost', `${ios}/index.html`],
  ['[native code]', `${ios}/[native code]`],
])('names the file of a stack frame, %s, by its source map', (filename, renamed) => {
  const frames = [{ filename }, {}]
  transform({ body: { trace: { frames } } })
  expect(frames).toEqual([{ filename: renamed }, {}])
})
