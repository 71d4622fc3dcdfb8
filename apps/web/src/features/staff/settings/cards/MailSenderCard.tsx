/*
 * Edits the sender name and reply address of the platform's mail and previews the sender. The
 * sending address itself cannot be changed here: it comes from the settings answer, and the
 * preview is left out until it is known.
 */
import { Input } from '@kelva/ui'
import { useStaffI18n } from '../../kit'
import { useStaffSettings } from '../api'
import { SettingCard, SettingSaveFooter } from '../SettingCard'
import { useSettingDraft } from '../useSettingDraft'
import type { SettingCardOf } from './cardProps'
import '../../kit/staffGrids.css'

const NAME_MAX = 64
const ADDRESS_MAX = 254

export function MailSenderCard({ setting, canEdit }: SettingCardOf<'mailSender'>) {
  const { t } = useStaffI18n()
  const mailFrom = useStaffSettings().data?.mailFrom
  const edit = useSettingDraft('mailSender', setting)
  // The reply address is trimmed at each change, but the name only in the preview: trimming it
  // while typing would swallow the space between two words.
  const { draft, setDraft } = edit
  // `||` lets an empty name from the server fall through to the built-in one as well. The preview
  // uses this name when the draft's is blank, so three spaces count as no name.
  const ownName = mailFrom?.name || 'KELVA'
  return (
    <SettingCard
      id="setting-sender"
      title={t('settings.mailSender.title')}
      description={t('settings.mailSender.description')}
      setting={setting}
      footer={<SettingSaveFooter draft={edit} canEdit={canEdit} />}
    >
      <div className="staff-pair">
        <Input
          label={t('settings.mailSender.name')}
          help={t('settings.mailSender.nameHelp', { name: ownName })}
          value={draft.name}
          maxLength={NAME_MAX}
          disabled={!canEdit}
          onChange={(event) => setDraft({ ...draft, name: event.target.value })}
        />
        <Input
          type="email"
          label={t('settings.mailSender.replyTo')}
          help={t('settings.mailSender.replyToHelp')}
          value={draft.replyTo}
          maxLength={ADDRESS_MAX}
          disabled={!canEdit}
          autoComplete="off"
          onChange={(event) => setDraft({ ...draft, replyTo: event.target.value.trim() })}
        />
      </div>
      {mailFrom && (
        <p className="qv-t-sm qv-c-2">
          {t('settings.mailSender.preview', { name: draft.name.trim() || ownName, address: mailFrom.address })}
        </p>
      )}
    </SettingCard>
  )
}
