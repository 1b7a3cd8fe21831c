import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { evalPassword } from '../../www/js/clientservices/account/passwordRules.ts'
import { Refusal } from '../ground/refusal.ts'

const cost = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 }

function derive(password: string, salt: Buffer) {
  return new Promise<Buffer>((resolve, reject) =>
    scrypt(password, salt, 32, cost, (error, key) => (error ? reject(error) : resolve(key))),
  )
}

export async function hashPassword(password: string) {
  const salt = randomBytes(16)
  const key = await derive(password, salt)
  return `${salt.toString('base64url')}.${key.toString('base64url')}`
}

export function checkedPassword(password: string) {
  const { validationError } = evalPassword(password)
  if (validationError) throw new Refusal(400, validationError, 400)
  return password
}

/** Takes its time also without a hash, so that it does not tell which addresses have an account. */
export async function isPassword(password: string, hash = '.') {
  const [salt = '', key = ''] = hash.split('.')
  const derived = await derive(password, Buffer.from(salt, 'base64url'))
  const expected = Buffer.from(key, 'base64url')
  return expected.length === derived.length && timingSafeEqual(expected, derived)
}
