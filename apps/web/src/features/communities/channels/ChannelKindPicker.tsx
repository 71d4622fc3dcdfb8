/*
 * Offers the entries of CHANNEL_KINDS as a radio group made of buttons, with the selected kind
 * held by the parent.
 */
import { Icon, joinClassNames, RadioMark } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { channelIcon } from '../../../core/communities/channelIcons'
import { radioItemProps } from '../../../shell/parts/radioItems'
import { CHANNEL_KINDS, type ChannelKind } from './channelTypes'

/**
 * The label and help texts are looked up by kind, so a new entry in CHANNEL_KINDS needs both texts
 * under channelTypes. The props from radioItemProps are spread last and would override a className
 * set before them.
 */
export function ChannelKindPicker({ value, onChange }: { value: ChannelKind; onChange: (kind: ChannelKind) => void }) {
  const { t } = useTranslation('community')
  return (
    <div className="ch-kinds" role="radiogroup" aria-label={t('createChannel.type')}>
      {CHANNEL_KINDS.map((kind) => (
        <button
          key={kind}
          className={joinClassNames('ch-kind', kind === value && 'is-on')}
          {...radioItemProps(CHANNEL_KINDS, kind, value, onChange)}
        >
          <Icon name={channelIcon(kind)} size={20} />
          <span className="ch-kind-text">
            <span className="qv-t-label">{t(`channelTypes.${kind}.label`)}</span>
            <span className="qv-t-caption qv-c-3">{t(`channelTypes.${kind}.help`)}</span>
          </span>
          <RadioMark checked={kind === value} />
        </button>
      ))}
    </div>
  )
}
