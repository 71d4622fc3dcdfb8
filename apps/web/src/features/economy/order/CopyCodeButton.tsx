/*
 * Copies the given text and confirms it with a toast. The toast depends on the result of copyText,
 * so a copy that did not succeed is not announced as done.
 */
import { Button, useToast } from '@kelva/ui'
import { copyText } from '../../../core/host/clipboard'
import { useMarketText } from '../useMarketText'

export function CopyCodeButton({ text }: { text: string }) {
  const { t } = useMarketText()
  const { toast } = useToast()

  async function copy() {
    if (await copyText(text)) toast({ id: 'eco-code-copied', tone: 'success', title: t('order.copied') })
  }
  return (
    <Button variant="secondary" size="sm" icon="copy" onClick={copy}>
      {t('order.copy')}
    </Button>
  )
}
