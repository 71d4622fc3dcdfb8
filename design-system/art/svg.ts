import { useId } from 'react'

/** The entry stored under exactly that key; names from the server never reach built-in members. */
export function ownValue<T>(table: Readonly<Record<string, T>>, key: string | null | undefined): T | undefined {
  return key && Object.hasOwn(table, key) ? table[key] : undefined
}

/** A name for one picture's gradients, so that pictures on a page never share definitions. */
export function useSvgId(prefix: string): string {
  return prefix + useId().replace(/[^A-Za-z0-9]/g, '')
}
