import type { VoiceState } from '@kelva/contract/records'

/** Sorts after every time. */
const NEVER = '~'

const compareTexts = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

/** The listeners of a stage: raised hands first, the earliest leading; then the others as they came. */
export function stageAudience(states: readonly VoiceState[]): VoiceState[] {
  return states
    .filter(({ suppress }) => suppress)
    .sort(
      (a, b) =>
        compareTexts(a.requestToSpeakAt ?? NEVER, b.requestToSpeakAt ?? NEVER) || compareTexts(a.joinedAt, b.joinedAt),
    )
}
