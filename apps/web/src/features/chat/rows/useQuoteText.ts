import { parseMarkdown } from '@kelva/contract/markup'
import type { MessageReference } from '@kelva/contract/records'
import { useMemo } from 'react'
import { knownPlainText } from '../../../core/markup/knownText'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useMarkdownEnv } from '../markdown/markdownEnv'

/** The line above a reply: what was answered, with names in the place of markup and spoilers kept shut. */
export function useQuoteText(reference: MessageReference | null): string {
  const { t } = useI18nNamespace('chat')
  const { communityId } = useMarkdownEnv()
  const content = reference && !reference.deleted ? reference.content : ''
  const parsed = useMemo(() => parseMarkdown(content), [content])
  const text = useGatewayStore(() => knownPlainText(parsed, communityId))
  if (reference?.deleted) return t('reply.deleted')
  return text.trim() || t('reply.attachment')
}
