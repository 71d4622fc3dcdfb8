import { Icon, joinClassNames, RadioMark } from '@kelva/ui'
import { type KeyboardEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { CHANNEL_KINDS, type ChannelKind, channelIcon } from './channelTypes'

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

export function ChannelKindPicker({ value, onChange }: { value: ChannelKind; onChange: (kind: ChannelKind) => void }) {
  const { t } = useTranslation('community')
  const group = useRef<HTMLDivElement>(null)

  function move(event: KeyboardEvent) {
    const step = STEPS[event.key]
    if (!step) return
    event.preventDefault()
    const index = (CHANNEL_KINDS.indexOf(value) + step + CHANNEL_KINDS.length) % CHANNEL_KINDS.length
    onChange(CHANNEL_KINDS[index]!)
    group.current?.querySelectorAll('button')[index]?.focus()
  }

  return (
    <div ref={group} className="ch-kinds" role="radiogroup" aria-label={t('createChannel.type')} onKeyDown={move}>
      {CHANNEL_KINDS.map((kind) => {
        const isOn = kind === value
        return (
          <button
            key={kind}
            type="button"
            role="radio"
            aria-checked={isOn}
            tabIndex={isOn ? 0 : -1}
            className={joinClassNames('ch-kind', isOn && 'is-on')}
            onClick={() => onChange(kind)}
          >
            <Icon name={channelIcon(kind)} size={20} />
            <span className="ch-kind-text">
              <span className="qv-t-label">{t(`channelTypes.${kind}.label`)}</span>
              <span className="qv-t-caption qv-c-3">{t(`channelTypes.${kind}.help`)}</span>
            </span>
            <RadioMark checked={isOn} />
          </button>
        )
      })}
    </div>
  )
}
