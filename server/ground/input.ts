import type { FastifyRequest } from 'fastify'
import { Refusal } from './refusal.ts'

/** Members of a request's body, path or query, refused with 400 when they are not what they have to be. */

export function field(request: FastifyRequest, name: string): unknown {
  const { body } = request
  return body && typeof body === 'object' ? (body as Record<string, unknown>)[name] : undefined
}

export function text(request: FastifyRequest, name: string, longest = 1000): string {
  const value = field(request, name)
  if (typeof value !== 'string' || !value.trim() || value.length > longest) throw new Refusal(400)
  return value
}

export function optionalText(request: FastifyRequest, name: string, longest = 1000): string | null {
  const value = field(request, name)
  return value === undefined || value === null || value === '' ? null : text(request, name, longest)
}

/** A whole number, such as an id. */
export function optionalNumber(request: FastifyRequest, name: string): number | undefined {
  const value = field(request, name) ?? undefined
  if (value !== undefined && !Number.isSafeInteger(value)) throw new Refusal(400)
  return value as number | undefined
}

export function number(request: FastifyRequest, name: string): number {
  const value = optionalNumber(request, name)
  if (value === undefined) throw new Refusal(400)
  return value
}

/** A body that is one text as a whole. */
export function bareText(request: FastifyRequest, longest = 1000): string {
  const value = request.bareText
  if (!value.trim() || value.length > longest) throw new Refusal(400)
  return value
}

/** A number out of the path, like the id in `/account/messages/:id`. */
export function pathNumber(request: FastifyRequest, name: string): number {
  const value = Number((request.params as Record<string, string>)[name])
  if (!Number.isSafeInteger(value)) throw new Refusal(400)
  return value
}

/** A whole number of the query, or the other one where it is missing. */
export function count(text?: string, otherwise = 0) {
  const value = text === undefined ? otherwise : Number(text)
  if (!Number.isSafeInteger(value) || value < 0) throw new Refusal(400)
  return value
}
