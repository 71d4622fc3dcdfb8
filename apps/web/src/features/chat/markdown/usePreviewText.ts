import type { Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useLanguage } from '../../../core/texts/i18n'
import { markdownEnv } from './markdownEnv'
import { plainTextIn } from './plainText'

/** The renderer of messages as plain text, for lists that show many. It changes with the language only. */
export function usePreviewRenderer(communityId: Snowflake | null): (content: string) => string {
  const locale = useLanguage()
  return useMemo(() => {
    const env = markdownEnv(useGatewayStore.getState, communityId, locale)
    return (content) => plainTextIn(env, content)
  }, [communityId, locale])
}

/** A message as one line of text: names in place of mentions, spoilers covered. */
export function usePreviewText(content: string | undefined, communityId: Snowflake | null): string {
  const render = usePreviewRenderer(communityId)
  return useMemo(() => (content ? render(content) : ''), [content, render])
}
