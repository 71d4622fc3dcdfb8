/*
 * Presents the invite link with a copy button, its limits, an optional QR code and a panel for
 * making a link with other settings. The link, its settings, the loading state and the error come
 * from the invite hook of the parent; this section keeps only what is open or shown. The QR image
 * is made in the background for the present link. Streamer mode keeps it from being shown, as it
 * would reveal the link that the text field masks.
 */
import { Button, Icon, Skeleton, useToast } from '@kelva/ui'
import { useEffect, useId, useState } from 'react'
import { useStreamerMode } from '../../../core/account/streamerMode'
import { copyText } from '../../../core/host/clipboard'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { InviteLinkRow } from './InviteLinkRow'
import { InviteSettingsPanel } from './InviteSettingsPanel'
import type { useInviteLink } from './useInviteLink'

/**
 * How long the copy button shows its success.
 */
const COPIED_MS = 2000
/**
 * The width matches the size of the img element, so the code is not scaled by the layout.
 */
const QR_LOOK = { margin: 1, width: 168, color: { dark: '#0B0D16', light: '#FFFFFF' } }

interface InviteLinkSectionProps {
  /**
   * The parent owns the hook's result, so generating or retrying here acts on the same link that
   * the parent holds.
   */
  invite: ReturnType<typeof useInviteLink>
  communityName: string
}

/** The link for everybody else: to copy, as a QR code, and with other settings. */
export function InviteLinkSection({ invite, communityName }: InviteLinkSectionProps) {
  const { t } = useI18nNamespace('community')
  const panelId = useId()
  const isStreaming = useStreamerMode()
  const [isPanelOpen, setIsPanelOpen] = useState(false)
  const [isQrShown, setIsQrShown] = useState(false)
  // A skeleton stands in while the first link is made, and retry is offered only if there is an
  // error and no link. During a later generation an existing link stays visible.
  const { link, current, isGenerating, error } = invite
  // Runs whether or not the code is shown, so that the image can be ready when the user asks for
  // it.
  const qrImage = useQrImage(link)

  return (
    <section className="cinv-section">
      <h3 className="qv-t-label">{t('invite.linkTitle')}</h3>
      {link && <LinkField link={link} />}
      {!link && isGenerating && <Skeleton h={40} r="var(--radius-md)" />}
      <DialogError text={error} />
      {!link && error && (
        <Button size="sm" variant="secondary" icon="refresh" className="cinv-retry" onClick={invite.retry}>
          {t('actions.retry')}
        </Button>
      )}
      {current && (
        <>
          <p className="cinv-meta">
            <ExpiryText current={current} />
            {current.settings.maxUses !== 0 && ` · ${t('invite.usesLimited', { count: current.settings.maxUses })}`}
            {current.settings.temporary && ` · ${t('invite.temporaryShort')}`}
          </p>
          <p className="cinv-meta">
            <button
              type="button"
              className="qv-link cinv-link"
              aria-expanded={isPanelOpen}
              aria-controls={isPanelOpen ? panelId : undefined}
              onClick={() => setIsPanelOpen(!isPanelOpen)}
            >
              {t('invite.editLink')}
            </button>
            <button
              type="button"
              className="qv-link cinv-link"
              aria-expanded={isQrShown}
              onClick={() => setIsQrShown(!isQrShown)}
            >
              <Icon name="grid" size={14} />
              {t(isQrShown ? 'invite.hideQr' : 'invite.showQr')}
            </button>
          </p>
          {isQrShown && qrImage && !isStreaming && (
            <img
              className="cinv-qr"
              src={qrImage}
              width={168}
              height={168}
              alt={t('invite.qrAlt', { name: communityName })}
              onLoad={(event) => event.currentTarget.scrollIntoView({ block: 'nearest' })}
            />
          )}
          {isPanelOpen && (
            <InviteSettingsPanel
              id={panelId}
              settings={current.settings}
              isGenerating={isGenerating}
              onClose={() => setIsPanelOpen(false)}
              onGenerate={(settings) => {
                // The panel closes at once and does not wait for the new link; an error appears in
                // the section itself.
                setIsPanelOpen(false)
                void invite.generate(settings)
              }}
            />
          )}
        </>
      )}
    </section>
  )
}

/**
 * Tells how long the link is valid, from its settings or from the days that are left.
 */
function ExpiryText({ current }: { current: NonNullable<ReturnType<typeof useInviteLink>['current']> }) {
  const { t } = useI18nNamespace('community')
  const { settings, daysLeft } = current
  // An age of 0 means no expiry, so it must be handled before a duration is looked up.
  if (settings.maxAgeSec === 0) return t('invite.neverExpires')
  // Without a number of days the text is looked up by the full age, so 3600 needs the key
  // invite.age.3600. With daysLeft at 3, the text for three days is used.
  const duration = daysLeft === null ? t(`invite.age.${settings.maxAgeSec}`) : t('invite.days', { count: daysLeft })
  return t('invite.expiresIn', { duration })
}

function LinkField({ link }: { link: string }) {
  const { t } = useI18nNamespace('community')
  const { toast } = useToast()
  const [isCopied, setIsCopied] = useState(false)
  // Takes the success look back after two seconds. Copying again within that time does not prolong
  // it, since the state stays true and the effect does not run again.
  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(() => setIsCopied(false), COPIED_MS)
    // Also stops the timer if the field disappears first.
    return () => clearTimeout(timer)
  }, [isCopied])

  async function copy() {
    // Success shows on the button itself, and only a failure needs a toast.
    if (await copyText(link)) setIsCopied(true)
    else toast({ id: 'copied', tone: 'error', title: t('invite.copyFailed') })
  }

  return (
    <InviteLinkRow link={link} label={t('invite.linkTitle')}>
      <Button variant={isCopied ? 'success' : 'primary'} icon={isCopied ? 'check' : 'copy'} onClick={copy}>
        {t(isCopied ? 'invite.copied' : 'invite.copy')}
      </Button>
    </InviteLinkRow>
  )
}

/**
 * Makes a QR image for the link and returns null until it is ready or if it cannot be made.
 */
function useQrImage(link: string | null): string | null {
  const [made, setMade] = useState<{ link: string; image: string } | null>(null)
  useEffect(() => {
    if (!link) return
    let isCurrent = true
    // The library is loaded on demand, when there is a link to encode.
    import('qrcode')
      .then(({ toDataURL }) => toDataURL(link, QR_LOOK))
      .then((image) => isCurrent && setMade({ link, image }))
      // Without the QR code the link itself is still there.
      .catch(() => {})
    // Making an image takes time, so one for an earlier link may finish late; the flag keeps it
    // from replacing a newer one.
    return () => {
      isCurrent = false
    }
  }, [link])
  // After a change from link A to link B, the image of A is still in the state. Comparing the
  // links hides it at once, so the code shown never leads to an older link.
  return made?.link === link ? made.image : null
}
