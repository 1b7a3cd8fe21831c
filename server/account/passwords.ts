import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { evalPassword } from '../../www/js/clientservices/memberSession/passwordRules.ts'
import { Refusal } from '../ground/refusal.ts'

/** Each step doubles the work. Kept with every hash, so that it can grow. */
let effort = 15

/** For tests, which sign in all the time. */
export function hashQuickly() {
  effort = 10
}

function derive(password: string, salt: string, effort: number) {
  const cost = { N: 2 ** effort, maxmem: 2 ** (effort + 11) }
  return new Promise<Buffer>((resolve, reject) =>
    scrypt(password, salt, 32, cost, (error, key) => (error ? reject(error) : resolve(key))),
  )
}

export async function hashPassword(password: string) {
  const salt = randomBytes(16).toString('base64url')
  const key = await derive(password, salt, effort)
  return `${effort}.${salt}.${key.toString('base64url')}`
}

export function checkedPassword(password: string) {
  const { validationError } = evalPassword(password)
  if (validationError) throw new Refusal(400, validationError, 400)
  return password
}

/** Takes its time also without a hash, so that it does not tell which addresses have an account. */
export async function isPassword(password: string, hash = `${effort}..`) {
  const [effortThen, salt = '', key = ''] = hash.split('.')
  const derived = await derive(password, salt, Number(effortThen))
  const expected = Buffer.from(key, 'base64url')
  return expected.length === derived.length && timingSafeEqual(expected, derived)
}
