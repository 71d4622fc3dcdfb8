import type { Attachment } from '@kelva/contract/records'
import { clickableProps, joinClassNames } from '@kelva/ui'
import { useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import './attachments.css'

export function VideoAttachment({ attachment }: { attachment: Attachment }) {
  const { t } = useI18nNamespace('chat')
  const [hidden, setHidden] = useState(!!attachment.spoiler)
  const { width, height, url, filename } = attachment
  return (
    <div
      className={joinClassNames('qv-attach-video', hidden && 'is-hidden')}
      style={{ aspectRatio: width && height ? `${width} / ${height}` : '16 / 9' }}
      {...(hidden && { ...clickableProps(() => setHidden(false)), 'aria-label': t('markdown.spoiler') })}
    >
      {/* biome-ignore lint/a11y/useMediaCaption: people's videos come without captions */}
      <video src={url ?? undefined} controls={!hidden} preload="metadata" aria-label={filename} />
      {hidden && <span className="qv-attach-hint">{t('attachments.revealSpoiler')}</span>}
    </div>
  )
}
