/** The building blocks of the user's own settings. */

import type { UserSettings } from '@kelva/contract/userSettings'
import { Banner, Button, Skeleton, Slider, Switch, Tooltip } from '@kelva/ui'
import { type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { useUserSettings } from '../../core/account/userSettings'
import { apiErrorText } from '../../core/server/errorTexts'
import { useI18nNamespace } from '../../core/texts/i18n'
import { SettingRow } from './layout'
import './settingsKit.css'

const COMMIT_DELAY_MS = 450

/** Shows its children with the user's settings record, and until then that it is loading or could not be loaded. */
export function SettingsLoader({ children }: { children: (settings: UserSettings) => ReactNode }) {
  const { t } = useI18nNamespace('settings')
  const { settings, isError, error, refetch } = useUserSettings()
  if (settings) return children(settings)
  if (!isError) return <SettingsRowsSkeleton />
  return (
    <Banner
      tone="danger"
      icon="warning"
      action={
        <Button size="sm" variant="secondary" icon="refresh" onClick={() => void refetch()}>
          {t('retry')}
        </Button>
      }
    >
      {`${t('loadFailed')} ${apiErrorText(error)}`}
    </Banner>
  )
}

export function SettingsRowsSkeleton({ rows = 5 }: { rows?: number }) {
  const { t } = useI18nNamespace('settings')
  return (
    <div className="cs-skeleton" role="status" aria-busy="true" aria-label={t('loading')}>
      {Array.from({ length: rows }, (_, i) => (
        <div key={i} className="cs-skeleton-row">
          <div className="cs-skeleton-bars">
            <Skeleton w={`${35 + ((19 * i) % 35)}%`} h={12} style={{ marginBottom: 8 }} />
            <Skeleton w={`${55 + ((13 * i) % 35)}%`} h={10} />
          </div>
          <Skeleton w={40} h={22} r={11} />
        </div>
      ))}
    </div>
  )
}

export interface SwitchRowProps {
  label: string
  description?: ReactNode
  checked: boolean
  onChange: (checked: boolean) => void
  disabled?: boolean
  /** Explains the switch, above all why it is disabled. */
  hint?: string
}

export function SwitchRow({ label, description, checked, onChange, disabled = false, hint }: SwitchRowProps) {
  const id = useId()
  const control = <Switch id={id} label={label} checked={checked} disabled={disabled} onCheckedChange={onChange} />
  return (
    <SettingRow
      label={label}
      description={description}
      controlId={id}
      control={
        hint ? (
          <Tooltip content={hint}>
            {/* A disabled switch takes no focus, and its reason would stay unread. */}
            <span tabIndex={disabled ? 0 : undefined}>{control}</span>
          </Tooltip>
        ) : (
          control
        )
      }
    />
  )
}

export interface DebouncedSliderProps {
  label: string
  value: number
  min: number
  max: number
  step?: number
  format: (value: number) => string
  /** Called once the slider has rested, and only when the value is a new one. */
  onCommit: (value: number) => void
  /** Called with every movement. */
  onPreview?: (value: number) => void
  delay?: number
  width?: number | string
  /** A new one voids what the slider has not committed yet: the value was set by other means. */
  revision?: number
}

/** A slider that shows its value at once and saves it once it rests. */
export function DebouncedSlider({
  value,
  format,
  onCommit,
  onPreview,
  delay = COMMIT_DELAY_MS,
  width = 260,
  revision = 0,
  ...range
}: DebouncedSliderProps) {
  /** The place of the slider while its value is not committed. */
  const [moved, setMoved] = useState<number | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const commit = useRef(() => {})
  /** The record may change between the movement and its commit. */
  const latest = useRef({ value, onCommit })
  latest.current = { value, onCommit }

  function move(next: number) {
    clearTimeout(timer.current)
    setMoved(next)
    onPreview?.(next)
    commit.current = () => {
      clearTimeout(timer.current)
      commit.current = () => {}
      setMoved(null)
      if (next !== latest.current.value) latest.current.onCommit(next)
    }
    timer.current = setTimeout(() => commit.current(), delay)
  }

  // A user who moves the slider and leaves at once has seen the new value and expects it to stay.
  useEffect(() => () => commit.current(), [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: the revision is what voids the movement.
  useEffect(() => {
    clearTimeout(timer.current)
    commit.current = () => {}
    setMoved(null)
  }, [revision])

  const position = moved ?? value
  return (
    <div className="cs-slider">
      <Slider {...range} value={position} format={format} width={width} onValueChange={move} />
      <output aria-hidden="true" className="qv-t-sm qv-c-2">
        {format(position)}
      </output>
    </div>
  )
}
