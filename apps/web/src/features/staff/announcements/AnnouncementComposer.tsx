/*
 * A form for an announcement in Turkish and English, with a preview and a dialog that asks for a
 * reason before sending. The fields live in the draft store, and each render derives from them the
 * content that is checked and later sent. Sending becomes possible once that content fits the
 * schema and the segment has a known audience above zero. After a successful write the draft is
 * forgotten, and the answer decides whether the message speaks of sending or of waiting for
 * approval.
 */
import {
  ANNOUNCEMENT_LIMITS,
  type AnnouncementContent,
  announcementContentSchema,
  inAppPathSchema,
} from '@kelva/contract/staff/announcements'
import { ANNOUNCEMENT_SEGMENTS, type AnnouncementSegment } from '@kelva/contract/staff/choices'
import { Button, Input, NotificationRow, SelectField, TextArea } from '@kelva/ui'
import { useState } from 'react'
import {
  formatStaffNumber,
  MISSING,
  ReasonConfirmDialog,
  StaffPanel,
  staffQueryKeys,
  useStaffI18n,
  useStaffWrite,
} from '../kit'
import { sendAnnouncement, useAnnouncementAudience } from './api'
import { forgetAnnouncement, useAnnouncementDraft } from './draft'
import './announcements.css'

/**
 * The language code picks the value and the `lang` attribute, the second part ends the text key:
 * 'tr' with 'Tr' gives title.tr and announcements.titleTr.
 */
const LANGUAGES = [
  ['tr', 'Tr'],
  ['en', 'En'],
] as const

/** Writes an announcement in both languages. The team gets it at once, others after a second person's approval. */
export function AnnouncementComposer() {
  const { t, lang } = useStaffI18n()
  const write = useStaffWrite()
  const draft = useAnnouncementDraft()
  // Is handed just the field that changed. Title and body hold both languages in one object, so
  // their inputs spread the old object first, or the other language would be lost.
  const change = useAnnouncementDraft.setState
  const [isConfirming, setIsConfirming] = useState(false)
  const { title, body, url, segment } = draft
  // Belongs to the chosen segment and is undefined until its number has loaded.
  const audience = useAnnouncementAudience(segment).data?.audience
  // The link is trimmed here and not in the draft, so the field keeps what was typed. ' /discover
  // ' is sent as '/discover', and a blank field as null.
  const content: AnnouncementContent = { ...draft, url: url.trim() || null }
  // The link is optional, so an empty field is no error. Anything else has to be a path that the
  // schema accepts.
  const isUrlWrong = content.url !== null && !inAppPathSchema.safeParse(content.url).success
  // Boolean turns both an unknown audience and one of 0 into false, so the button waits for the
  // number and stays disabled when nobody would be reached.
  const isReady = Boolean(audience) && announcementContentSchema.safeParse(content).success
  // Chooses texts only. The request is the same for every segment, and the segment travels in the
  // content.
  const isTrial = segment === 'staff'
  const sendLabel = t(isTrial ? 'announcements.send' : 'announcements.requestApproval')

  // Gets the reason from the confirm dialog. `content` and `draft` are those of the render that
  // created this function, so the text sent and the draft forgotten belong together.
  async function send(reason: string) {
    await write(() => sendAnnouncement(content, reason), {
      // After a lost answer, the first request may be found waiting for a second person.
      done: (sent) => {
        // Read from the answer and not from the segment. An answer without a `status`, or with
        // another one than PENDING, is reported as being sent.
        const isWaiting = 'status' in sent && sent.status === 'PENDING'
        return t(isWaiting ? 'approvals.requestedToast' : 'announcements.sending')
      },
      refresh: [staffQueryKeys.announcements],
    })
    // Reached only when the write resolves. If it rejects, the draft stays and can be sent again
    // without retyping.
    forgetAnnouncement(draft)
  }

  return (
    <StaffPanel title={t('announcements.compose')}>
      <div className="staff-announce-fields">
        <SelectField
          label={t('announcements.segment')}
          help={audience !== undefined && t('announcements.people', { value: formatStaffNumber(audience, lang) })}
          value={segment}
          onChange={(event) => change({ segment: event.target.value as AnnouncementSegment })}
        >
          {ANNOUNCEMENT_SEGMENTS.map((value) => (
            <option key={value} value={value}>
              {t(`announcements.segments.${value}`)}
            </option>
          ))}
        </SelectField>
        <Input
          label={t('announcements.url')}
          help={t('announcements.urlHelp')}
          error={isUrlWrong && t('announcements.urlInvalid')}
          placeholder="/discover"
          value={url}
          maxLength={ANNOUNCEMENT_LIMITS.url}
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
          onChange={(event) => change({ url: event.target.value })}
        />
        {LANGUAGES.map(([language, name]) => (
          <Input
            key={language}
            label={t(`announcements.title${name}`)}
            lang={language}
            value={title[language]}
            maxLength={ANNOUNCEMENT_LIMITS.title}
            onChange={(event) => change({ title: { ...title, [language]: event.target.value } })}
          />
        ))}
        {LANGUAGES.map(([language, name]) => (
          <TextArea
            key={language}
            label={t(`announcements.body${name}`)}
            lang={language}
            value={body[language]}
            maxLength={ANNOUNCEMENT_LIMITS.body}
            counter
            rows={3}
            onChange={(event) => change({ body: { ...body, [language]: event.target.value } })}
          />
        ))}
      </div>
      {(title.tr || body.tr) && (
        <div className="staff-announce-preview">
          <span className="qv-t-caption qv-c-3">{t('announcements.preview')}</span>
          <NotificationRow icon="announcement" title={<b lang="tr">{title.tr || MISSING}</b>} preview={body.tr} />
        </div>
      )}
      <div className="staff-card-foot">
        <span className="qv-t-caption qv-c-3">
          {t(isTrial ? 'announcements.teamOnly' : 'announcements.needsApproval')}
        </span>
        <Button size="sm" icon="send" disabled={!isReady} onClick={() => setIsConfirming(true)}>
          {sendLabel}
        </Button>
      </div>
      {isConfirming && (
        <ReasonConfirmDialog
          title={t(isTrial ? 'announcements.sendTitle' : 'announcements.approvalTitle')}
          description={t('announcements.confirm', {
            segment: t(`announcements.segments.${segment}`),
            value: formatStaffNumber(audience, lang),
          })}
          confirmLabel={sendLabel}
          onConfirm={send}
          onClose={() => setIsConfirming(false)}
        />
      )}
    </StaffPanel>
  )
}
