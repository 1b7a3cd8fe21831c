import { vi } from 'vitest'

/** The usual second is too short for a machine that is busy with other tests. */
const TIMEOUT = 10_000

const { waitFor, waitUntil } = vi
Object.assign(vi, {
  waitFor: ((check, options) => waitFor(check, withTimeout(options))) satisfies typeof waitFor,
  waitUntil: ((check, options) => waitUntil(check, withTimeout(options))) satisfies typeof waitUntil,
})

const withTimeout = (options: Parameters<typeof waitFor>[1]) =>
  typeof options === 'number' ? options : { timeout: TIMEOUT, ...options }
