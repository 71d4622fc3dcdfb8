import { ApiError } from '../../core/server/api'

/** What a failed action of the cinema is reported with: the server's own words, or the text given for it. */
export const salonErrorText = (error: unknown, fallback: string): string =>
  (error instanceof ApiError && error.message) || fallback
