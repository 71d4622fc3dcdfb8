import type { CommunityEmojis } from '@kelva/contract/integrations'
import { LIMITS } from '@kelva/contract/limits'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { type EmojiFileProblem, type EmojiKind, emojiErrorKind } from './emojiRules'

export const EMOJI_MAX_KB = Math.round(LIMITS.emojiSize / 1024)

/** Why a file did not become an emoji. */
export function useEmojiTexts(caps: CommunityEmojis['limits']) {
  const { t } = useCommunitySettingsI18n()
  const errorText = useApiErrorText()
  const problemText = (problem: EmojiFileProblem, kind: EmojiKind): string =>
    problem === 'LIMIT_REACHED'
      ? t(`emojis.errors.LIMIT_REACHED_${kind}`, { max: caps[kind] })
      : t(`emojis.errors.${problem}`, { size: EMOJI_MAX_KB })

  function failureText(reason: unknown, kind: EmojiKind): string {
    const problem = emojiErrorKind(reason)
    if (problem === 'NAME_TAKEN') return t('emojis.errors.NAME_TAKEN')
    return problem ? problemText(problem, kind) : errorText(reason)
  }
  return { problemText, failureText }
}
