import type { VoiceState } from '@kelva/contract/records'

/** Comes after every time in the sort order. */
const NEVER = '~'

const compareTexts = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

/** The listeners of a stage: raised hands first, in the order of their requests; then the others as they came. */
export function stageAudience(states: readonly VoiceState[]): VoiceState[] {
  return states
    .filter(({ suppress }) => suppress)
    .sort(
      (a, b) =>
        compareTexts(a.requestToSpeakAt ?? NEVER, b.requestToSpeakAt ?? NEVER) || compareTexts(a.joinedAt, b.joinedAt),
    )
}
