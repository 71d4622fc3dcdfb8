/*
 * Shows the length of a text that is too long and offers to send it as a file or to dismiss the
 * notice, leaving both actions to its callbacks.
 */
import { Button, Tooltip } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'

interface LongTextNoticeProps {
  length: number
  /**
   * When false, the file button stays in sight but is disabled, and the tooltip that gives the
   * reason is switched on.
   */
  maySendFiles: boolean
  onSendAsFile: () => void
  onDismiss: () => void
}

export function LongTextNotice({ length, maySendFiles, onSendAsFile, onDismiss }: LongTextNoticeProps) {
  const { t } = useI18nNamespace('chat')
  return (
    <div className="chat-composer-notice" role="status">
      <span>{t('longPaste.body', { n: length })}</span>
      <Tooltip content={t('upload.noPermission')} disabled={maySendFiles}>
        <Button size="sm" variant="secondary" disabled={!maySendFiles} onClick={onSendAsFile}>
          {t('longPaste.asFile')}
        </Button>
      </Tooltip>
      <Button size="sm" variant="ghost" onClick={onDismiss}>
        {t('longPaste.dismiss')}
      </Button>
    </div>
  )
}
