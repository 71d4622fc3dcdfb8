/*
 * Renders one contact message with its sender, topic and status, and with links that answer it by
 * mail. Replying needs no further permission, but the control for the status appears only with
 * feedback.manage. A change goes up through onStatus, and the card keeps no copy of the status.
 */
import { CONTACT_STATUSES, type ContactStatus } from '@kelva/contract/staff/choices'
import { CONTACT_TOPICS, type ContactMessage } from '@kelva/contract/staff/inboxes'
import { Badge, type BadgeTone } from '@kelva/ui'
import { InboxEntry } from '../inbox/InboxEntry'
import { StatusChoice } from '../inbox/StatusChoice'
import { mailLink, useStaffI18n, useStaffPermission } from '../kit'
import '../kit/staffLists.css'
import { recordRow } from '../../../shell/parts/recordRow'

/**
 * Typed over ContactStatus, so a new status does not compile until it has a tone.
 */
const CONTACT_STATUS_TONES: Record<ContactStatus, BadgeTone> = {
  NEW: 'warning',
  IN_PROGRESS: 'accent',
  RESOLVED: 'success',
}

interface ContactMessageCardProps {
  m: ContactMessage
  /**
   * The new status comes first and the known one second. Both have the same type, so the compiler
   * does not notice a swap.
   */
  onStatus: (status: ContactStatus, known: ContactStatus) => Promise<void>
}

export const ContactMessageCard = recordRow(function ContactMessageCard({ m, onStatus }: ContactMessageCardProps) {
  const { t } = useStaffI18n()
  const mayManage = useStaffPermission('feedback.manage')
  // The cast lets includes accept any string. A topic outside the list is shown as stored instead
  // of being looked up under a key without a text.
  const isKnownTopic = (CONTACT_TOPICS as readonly string[]).includes(m.topic)
  const topic = isKnownTopic ? t(`contact.topics.${m.topic}`) : m.topic
  // The subject uses the topic as shown on the card, so it follows the viewer's language and not
  // the message's locale.
  const reply = mailLink(m.email, `Re: KELVA — ${topic}`)

  const head = (
    <>
      <Badge>{topic}</Badge>
      <span className="qv-t-label">{m.name}</span>
      <a href={reply} className="qv-link qv-t-sm">
        {m.email}
      </a>
      <Badge tone="outline">{m.locale.toUpperCase()}</Badge>
      <Badge tone={CONTACT_STATUS_TONES[m.status]}>{t(`contact.status.${m.status}`)}</Badge>
    </>
  )
  return (
    <InboxEntry head={head} createdAt={m.createdAt} text={m.message}>
      <div className="staff-item-foot">
        <a href={reply} className="qv-btn qv-btn--secondary qv-btn--sm">
          {t('contact.reply')}
        </a>
        {mayManage && (
          <StatusChoice
            label={t('contact.statusLabel')}
            stored={m.status}
            options={CONTACT_STATUSES.map((value) => ({ value, label: t(`contact.status.${value}`) }))}
            onStatus={onStatus}
          />
        )}
        {m.handledBy && (
          <span className="qv-t-caption qv-c-3">{t('contact.handledBy', { name: m.handledBy.displayName })}</span>
        )}
      </div>
    </InboxEntry>
  )
}, 'li')
