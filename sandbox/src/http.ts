/** What every REST family shares: who is asking, and reading bodies and queries by their shapes. */
import type { HttpBindings } from '@hono/node-server'
import { idSchema } from '@kelva/contract/authSchemas'
import { LIMITS } from '@kelva/contract/limits'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { Context, Hono } from 'hono'
import { z } from 'zod'
import type { Platform, SignIn } from './platform'
import { invalid, Refusal, unauthorized } from './refusals'
import type { Account } from './state'

z.config(z.locales.tr())

export interface Env {
  Bindings: HttpBindings
  Variables: { signIn: SignIn | null; account: Account | null }
}

/** Adds the routes of one family. */
export type Family = (app: Hono<Env>, platform: Platform) => void

export function me(c: Context<Env>): Account {
  const account = c.get('account')
  if (!account) throw unauthorized()
  return account
}

function parse<T>(schema: z.ZodType<T>, value: unknown): T {
  const result = schema.safeParse(value)
  if (result.success) return result.data
  const issue = result.error.issues[0]
  throw invalid(issue?.message ?? 'Geçersiz istek.', issue?.path.join('.'))
}

/** The request's JSON body; an absent body counts as an empty record. */
async function readBody(c: Context<Env>): Promise<unknown> {
  const text = await c.req.text()
  try {
    return text ? JSON.parse(text) : {}
  } catch {
    throw invalid('İstek okunamadı.')
  }
}

export const body = async <T>(c: Context<Env>, schema: z.ZodType<T>): Promise<T> => parse(schema, await readBody(c))

/** The same for long forms: a refusal names every field that is to blame, as `metadata/regexes/0`. */
export async function bodyWithIssues<T>(c: Context<Env>, schema: z.ZodType<T>): Promise<T> {
  const result = schema.safeParse(await readBody(c))
  if (result.success) return result.data
  const details = result.error.issues.map((issue) => ({
    path: issue.path.join('/'),
    message: `${issue.message} (${issue.code})`,
    ...(issue.code === 'custom' && { problem: issue.params?.code }),
  }))
  throw new Refusal(400, 'VALIDATION_ERROR', result.error.issues[0]?.message ?? 'Geçersiz istek.', { details })
}

export const query = <T>(c: Context<Env>, schema: z.ZodType<T>): T => parse(schema, c.req.query())

export const param = (c: Context<Env>, name: string): string => c.req.param(name) ?? ''

export const id = idSchema
export const text = (max: number, min = 0) => z.string().trim().min(min).max(max)
export const oneOf = (values: readonly number[], message: string) =>
  z.number(message).refine((value) => values.includes(value), message)
export const pageLimit = (fallback: number = LIMITS.pageSize, max: number = LIMITS.pageSizeMax) =>
  z.coerce.number().int().min(1).max(max).default(fallback)

/** One page of a list and the cursor of the next, for lists whose cursor is a position. */
export function pageOf<T>(items: readonly T[], cursor: string | undefined, limit: number) {
  const start = Number(cursor) || 0
  const next = start + limit
  return { items: items.slice(start, next), next: next < items.length ? String(next) : null }
}

/** One page of records that are kept oldest first, from the newest on; the cursor is the last identifier of a page. */
export function newestPage<Item extends { id: string }, View>(
  items: Iterable<Item>,
  { before, limit }: { before?: string; limit: number },
  view: (item: Item) => View,
) {
  const found = [...items].reverse().filter(({ id }) => !before || compareIdStrings(id, before) < 0)
  const page = found.slice(0, limit)
  return { items: page.map(view), next: found.length > limit ? page.at(-1)!.id : null }
}
