/*
 * Draws found messages and found files as list items, with their place, their content and the
 * actions on them. Opening a channel or the context of a message is left to the parent through
 * callbacks. Removal is handled here: its button depends on the content.remove permission and
 * opens a dialog through useLastingDialog.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { ContentFile, ContentMessage, ContentPlace } from '@kelva/contract/staff/content'
import { Button, Icon } from '@kelva/ui'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { formatStaffBytes, StaffPersonChip, useLastingDialog, useStaffI18n, useStaffPermission } from '../kit'
import { ContentMessageBody } from './ContentMessageBody'
import { conversationLabel } from './place'
import { RemoveFileDialog, RemoveMessageDialog } from './removeDialogs'
import '../kit/staffLists.css'

/**
 * Both results pick onChannel from this type, so its signature is written once and the same
 * callback can be passed to either.
 */
interface PlaceButtonProps {
  place: ContentPlace
  onChannel: (place: ContentPlace) => void
}

/**
 * The callback receives the whole place and not only an identifier, so the receiver also has the
 * channel's name at hand.
 */
function PlaceButton({ place, onChannel }: PlaceButtonProps) {
  const { t } = useStaffI18n()
  return (
    <button
      type="button"
      className="qv-link staff-found-place"
      title={t('content.inChannel')}
      onClick={() => onChannel(place)}
    >
      {conversationLabel(place, t)}
    </button>
  )
}

interface ContentMessageResultProps extends Pick<PlaceButtonProps, 'onChannel'> {
  message: ContentMessage
  onContext: (messageId: Snowflake) => void
}

export const ContentMessageResult = recordRow(function ContentMessageResult({
  message,
  onContext,
  onChannel,
}: ContentMessageResultProps) {
  const { t } = useStaffI18n()
  // The permission is not enough by itself: a message that is already deleted gets no remove
  // button, though its context can still be opened.
  const mayRemove = useStaffPermission('content.remove')
  const openDialog = useLastingDialog()
  // The function that useLastingDialog passes in becomes onClose. No grantId is given here, so the
  // request for removal carries only the reason.
  const remove = () => openDialog((close) => <RemoveMessageDialog messageId={message.id} onClose={close} />)
  return (
    <li className="staff-item">
      <PlaceButton place={message.place} onChannel={onChannel} />
      <ContentMessageBody m={message} />
      <div className="staff-item-foot">
        <Button size="sm" variant="secondary" icon="eye" onClick={() => onContext(message.id)}>
          {t('content.context')}
        </Button>
        {mayRemove && !message.deleted && (
          <Button size="sm" variant="danger-ghost" icon="delete" onClick={remove}>
            {t('content.remove')}
          </Button>
        )}
      </div>
    </li>
  )
}, 'li')

/**
 * A file may come without a place or an address. Then the channel button or the link to open it is
 * left out, and the rest of the row stays. The permission alone decides about the remove button.
 */
export const ContentFileResult = recordRow(function ContentFileResult({
  file,
  onChannel,
}: { file: ContentFile } & Pick<PlaceButtonProps, 'onChannel'>) {
  const { t, lang } = useStaffI18n()
  const mayRemove = useStaffPermission('content.remove')
  const openDialog = useLastingDialog()
  const { id, place, filename, contentType, size, createdAt, uploader, url } = file
  return (
    <li className="staff-item">
      {place && <PlaceButton place={place} onChannel={onChannel} />}
      <div className="staff-found-file">
        <Icon name="file" size={18} />
        <span className="qv-t-label">{filename}</span>
        <span className="qv-t-caption qv-c-3">
          {`${contentType} · ${formatStaffBytes(size, lang)} · `}
          <RelativeTime date={createdAt} />
        </span>
      </div>
      <StaffPersonChip user={uploader} />
      <div className="staff-item-foot">
        {url && (
          <a href={url} target="_blank" rel="noopener noreferrer" className="qv-btn qv-btn--secondary qv-btn--sm">
            {t('content.open')}
          </a>
        )}
        {mayRemove && (
          <Button
            size="sm"
            variant="danger-ghost"
            icon="delete"
            onClick={() => openDialog((close) => <RemoveFileDialog fileId={id} onClose={close} />)}
          >
            {t('content.remove')}
          </Button>
        )}
      </div>
    </li>
  )
}, 'li')
