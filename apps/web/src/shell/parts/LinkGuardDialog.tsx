import { withoutTurns } from '@kelva/shared/writingDirection'
import { Checkbox, ConfirmDialog } from '@kelva/ui'
import { useId, useState } from 'react'
import { useI18nNamespace } from '../../core/texts/i18n'
import { linkHost, openInNewWindow, trustHost } from './linkGuard'
import './linkGuard.css'

interface LinkGuardDialogProps {
  url: string | null
  open: boolean
  onOpenChange: (open: boolean) => void
}

/** Asks before a link leads to a host that the user does not trust yet. */
export function LinkGuardDialog({ url, open, onOpenChange }: LinkGuardDialogProps) {
  const { t } = useI18nNamespace('chat')
  const trustId = useId()
  const [trusted, setTrusted] = useState(false)
  // While the dialog fades out, it still names the link.
  const [shownUrl, setShownUrl] = useState('')
  if (url && url !== shownUrl) setShownUrl(url)
  const host = linkHost(shownUrl) ?? ''

  function confirm(): undefined {
    if (trusted) trustHost(host)
    openInNewWindow(shownUrl)
  }

  return (
    <ConfirmDialog
      open={open}
      onOpenChange={(isOpen) => {
        onOpenChange(isOpen)
        setTrusted(false)
      }}
      title={t('link.title')}
      description={t('link.description', { host })}
      confirmLabel={t('link.confirm')}
      cancelLabel={t('link.cancel')}
      onConfirm={confirm}
    >
      <p className="link-guard-url qv-t-mono">{withoutTurns(shownUrl)}</p>
      <div className="link-guard-trust">
        <Checkbox checked={trusted} onCheckedChange={setTrusted} label={t('link.trust', { host })} id={trustId} />
        <span aria-hidden="true" onClick={() => setTrusted(!trusted)}>
          {t('link.trust', { host })}
        </span>
      </div>
    </ConfirmDialog>
  )
}
