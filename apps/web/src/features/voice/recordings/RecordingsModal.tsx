import { RECORDING_LIMITS } from '@kelva/contract/recordings'
import type { Snowflake } from '@kelva/contract/records'
import { Button, EmptyState, Modal, SelectField, Spinner } from '@kelva/ui'
import { useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { channelsInOrder } from '../../../core/communities/communityChannels'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { useRecordings } from './api'
import { RecordingRow } from './RecordingRow'
import { useRecordingUpdates } from './realtime'
import './recordings.css'

interface RecordingsModalProps {
  communityId: Snowflake
  /** The channel whose recordings are listed first; null lists all. */
  channelId?: Snowflake | null
  /** The recording that a link has opened. */
  recordingId?: Snowflake | null
  onClose: () => void
}

export function RecordingsModal({ communityId, channelId = null, recordingId, onClose }: RecordingsModalProps) {
  const { t } = useI18nNamespace('recordings')
  const [filter, setFilter] = useState(channelId)
  return (
    <Modal
      open
      onOpenChange={onClose}
      size="lg"
      title={t('list.title')}
      description={t('list.description')}
      className="rec-modal"
    >
      <ChannelFilter communityId={communityId} value={filter} onChange={setFilter} />
      <RecordingList communityId={communityId} channelId={filter} recordingId={recordingId} />
      <p className="qv-t-caption qv-c-3">{t('list.retention', { days: RECORDING_LIMITS.retentionDays })}</p>
    </Modal>
  )
}

interface ChannelFilterProps {
  communityId: Snowflake
  value: Snowflake | null
  onChange: (channelId: Snowflake | null) => void
}

function ChannelFilter({ communityId, value, onChange }: ChannelFilterProps) {
  const { t } = useI18nNamespace('recordings')
  const rooms = useGatewayStore(
    useShallow((state) =>
      channelsInOrder(state, communityId).filter(({ type }) => type === 'VOICE' || type === 'STAGE'),
    ),
  )
  return (
    <SelectField
      label={t('list.channel')}
      value={value ?? ''}
      onChange={(event) => onChange(event.target.value || null)}
    >
      <option value="">{t('list.allChannels')}</option>
      {rooms.map(({ id, name }) => (
        <option key={id} value={id}>
          {name}
        </option>
      ))}
    </SelectField>
  )
}

function RecordingList({
  communityId,
  channelId,
  recordingId,
}: Pick<RecordingsModalProps, 'communityId' | 'channelId' | 'recordingId'>) {
  const { t } = useI18nNamespace('recordings')
  const query = useRecordings(communityId, channelId)
  useRecordingUpdates(communityId)
  if (query.isPending) {
    return (
      <div className="rec-state">
        <Spinner size={20} />
      </div>
    )
  }
  // An old list is better than none.
  if (!query.data) {
    return (
      <EmptyState
        kind="no-search-results"
        size={100}
        headingLevel={3}
        title={t('list.loadFailed')}
        description={null}
        action={
          <Button variant="secondary" icon="refresh" onClick={() => void query.refetch()}>
            {t('list.retry')}
          </Button>
        }
      />
    )
  }
  // An entry that moved to another page between two requests is listed once.
  const loaded = query.data.pages.flatMap((page) => page.recordings)
  const recordings = [...new Map(loaded.map((recording) => [recording.id, recording])).values()]
  if (recordings.length === 0) {
    return (
      <EmptyState
        kind="no-search-results"
        size={110}
        headingLevel={3}
        title={t('list.empty')}
        description={t('list.emptySub')}
      />
    )
  }
  return (
    <>
      <ul className="rec-list" aria-label={t('list.title')}>
        {recordings.map((recording) => (
          <RecordingRow
            key={recording.id}
            recording={recording}
            communityId={communityId}
            isHighlighted={recording.id === recordingId}
          />
        ))}
      </ul>
      <LoadMore query={query} label={t('list.more')} />
    </>
  )
}
