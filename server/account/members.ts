/*
 * Owns the members table, which the other account tables reference, and the functions that find
 * and add members. Rows travel as Member, in the form the database stores them; accountUser makes
 * the version for the app.
 */
import { randomInt } from 'node:crypto'
import type { TwoFactor } from '../../www/js/clientservices/account/accountUser.ts'
import { row, run } from '../ground/database.ts'
import type { Subsystem } from '../subsystem.ts'
import { accountUser } from './accountUser.ts'

/**
 * Mirrors the columns of the table below, so the two must change together. Flags such as phi and
 * banned are 0 or 1, times are in milliseconds, and roles and location hold JSON as text.
 */
export interface Member {
  id: number
  email: string
  emailVerifiedAt?: number
  password: string
  passwordChangeRequired: number
  phone?: string
  phoneVerifiedAt?: number
  twoFactor: TwoFactor
  codeAtSignIn: number
  phi: number
  banned: number
  roles: string
  name: string
  publicName: string
  generatedName: number
  avatar?: string
  passcode?: string
  createdAt: number
  firstName?: string
  lastName?: string
  birthDate?: number
  gender?: string
  contactPhone?: string
  location?: string
}

/**
 * Seeding sqlite_sequence with 1000 makes the first member 1001, which the CHECK on id demands.
 * The seed is skipped once a row for members exists, so a restart does not set the counter back.
 */
export const members: Subsystem = {
  // Ids below 1000 are the service's own: habits made by 1 are the built-in ones.
  tables: `
    CREATE TABLE IF NOT EXISTS members (
      id INTEGER PRIMARY KEY AUTOINCREMENT CHECK (id > 1000),
      email TEXT NOT NULL UNIQUE COLLATE NOCASE,
      emailVerifiedAt INTEGER,
      password TEXT NOT NULL,
      passwordChangeRequired INTEGER NOT NULL DEFAULT 0,
      phone TEXT,
      phoneVerifiedAt INTEGER,
      twoFactor TEXT NOT NULL DEFAULT 'email' CHECK (twoFactor IN ('email', 'sms', 'off')),
      codeAtSignIn INTEGER NOT NULL DEFAULT 1,
      phi INTEGER NOT NULL DEFAULT 0,
      banned INTEGER NOT NULL DEFAULT 0,
      roles TEXT NOT NULL DEFAULT '[]',
      name TEXT NOT NULL,
      publicName TEXT NOT NULL,
      generatedName INTEGER NOT NULL DEFAULT 1,
      avatar TEXT,
      passcode TEXT,
      createdAt INTEGER NOT NULL,
      firstName TEXT,
      lastName TEXT,
      birthDate INTEGER,
      gender TEXT,
      contactPhone TEXT,
      location TEXT
    );
    INSERT INTO sqlite_sequence (name, seq)
      SELECT 'members', 1000 WHERE NOT EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = 'members');
  `,
  context: (member) => ({ accountUser: accountUser(member) }),
}

export function memberById(id: number) {
  return row<Member>`SELECT * FROM members WHERE id = ${id}`
}

/**
 * The column's NOCASE collation makes this ignore the case of ASCII letters, and spaces around the
 * address are trimmed just as addMember does.
 */
export function memberByEmail(email: string) {
  return row<Member>`SELECT * FROM members WHERE email = ${email.trim()}`
}

export interface Joining {
  email: string
  /** As `hashPassword` made it. */
  password: string
  name: string
}

/**
 * Returns the new id. An address already in use, in whatever capitals, breaks the UNIQUE
 * constraint, so callers look it up first if they want a gentler answer.
 */
export function addMember({ email, password, name }: Joining): number {
  return run`
    INSERT INTO members (email, password, name, publicName, createdAt)
    VALUES (${email.trim()}, ${password}, ${name}, ${generateNickname()}, ${Date.now()})`.id
}

const moods = ['Calm', 'Brave', 'Gentle', 'Sunny', 'Quiet', 'Kind', 'Bright', 'Steady']
const animals = ['Otter', 'Heron', 'Fox', 'Finch', 'Badger', 'Swan', 'Hare', 'Robin']

/** Stands for the member in communities until they choose a nickname: letters and digits only. */
function generateNickname() {
  // The upper bound of randomInt is exclusive, so the index stays within the list.
  const pick = (words: string[]) => words[randomInt(words.length)]
  // 8 moods, 8 animals and 9000 numbers give 576,000 names, such as CalmOtter1000. Neither this
  // nor the table prevents two members from getting the same one.
  return `${pick(moods)}${pick(animals)}${randomInt(1000, 10_000)}`
}
