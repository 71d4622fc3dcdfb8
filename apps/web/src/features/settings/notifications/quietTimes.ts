import { type QuietHours, TIME_OF_DAY_PATTERN } from '@kelva/contract/userSettings'

export type QuietTimes = Pick<QuietHours, 'start' | 'end'>

/** Why two times are no valid quiet hours; null when they are valid. */
export function quietHoursError({ start, end }: QuietTimes): 'invalid' | 'same' | null {
  if (!TIME_OF_DAY_PATTERN.test(start) || !TIME_OF_DAY_PATTERN.test(end)) return 'invalid'
  return start === end ? 'same' : null
}
