import { Checkbox, ConfirmDialog } from '@kelva/ui'
import { useEffect, useId, useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { linkHost, openInNewWindow, trustHost, useLinkGuard } from './linkGuard'
import './markdown.css'

/** Asks before a link leads to a host that the user does not trust yet. */
export function LinkGuardDialog() {
  const id = useId()
  const isFirst = useLinkGuard(({ dialogs }) => dialogs[0] === id)
  useEffect(() => {
    useLinkGuard.setState(({ dialogs }) => ({ dialogs: [...dialogs, id] }))
    return () =>
      useLinkGuard.setState(({ dialogs, url }) => {
        const left = dialogs.filter((other) => other !== id)
        // The question belongs to the page on which the link was pressed.
        return { dialogs: left, url: left.length > 0 ? url : null }
      })
  }, [id])
  return isFirst && <Dialog />
}

function Dialog() {
  const { t } = useI18nNamespace('chat')
  const trustId = useId()
  const { url, close } = useLinkGuard()
  const [trusted, setTrusted] = useState(false)
  // While the dialog fades out, it still names the link.
  const [shownUrl, setShownUrl] = useState('')
  if (url && url !== shownUrl) setShownUrl(url)
  const host = linkHost(shownUrl) ?? ''

  function confirm() {
    if (trusted) trustHost(host)
    openInNewWindow(shownUrl)
  }

  return (
    <ConfirmDialog
      open={url !== null}
      onOpenChange={() => {
        close()
        setTrusted(false)
      }}
      title={t('link.title')}
      description={t('link.description', { host })}
      confirmLabel={t('link.confirm')}
      cancelLabel={t('link.cancel')}
      onConfirm={confirm}
    >
      <p className="c-link-url qv-t-mono">{shownUrl}</p>
      <div className="c-link-trust">
        <Checkbox checked={trusted} onCheckedChange={setTrusted} label={t('link.trust', { host })} id={trustId} />
        <span aria-hidden="true" onClick={() => setTrusted(!trusted)}>
          {t('link.trust', { host })}
        </span>
      </div>
    </ConfirmDialog>
  )
}
