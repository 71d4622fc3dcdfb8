import type { Keybind } from '@kelva/contract/userSettings'
import { Banner, Button, IconButton, SelectField } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../core/account/userSettings'
import { KEYBIND_ACTIONS, type KeybindAction, PUSH_TO_TALK_ACTION } from '../../core/frame/keybinds'
import { desktopBridge, isDesktopApp } from '../../core/host/config'
import { SettingsBlock, SettingsLoader } from '../settingsKit'
import { KeybindRecorder } from './KeybindRecorder'
import { ShortcutList } from './ShortcutList'
import './keyboard.css'

const MAX_KEYBINDS = 20

/** The actions that can be bound here. The host carries out some of them; without it they have no keys. */
export function offeredActions(): KeybindAction[] {
  return KEYBIND_ACTIONS.filter((action) => {
    if (action === 'toggleOverlay') return desktopBridge?.overlay !== undefined
    return action !== PUSH_TO_TALK_ACTION || isDesktopApp
  })
}

const bindingOf = (action: string, keys: string[]): Keybind => ({
  action,
  keys,
  global: action === PUSH_TO_TALK_ACTION,
})

/** The section of the settings in which the user gives actions keys of their own. */
export function KeybindsSection() {
  const { t } = useTranslation('settings')
  return (
    <>
      <SettingsBlock id="us-kb-custom" title={t('keybinds.customTitle')} description={t('keybinds.customHelp')}>
        <SettingsLoader>{({ keybinds }) => <OwnKeybinds keybinds={keybinds} />}</SettingsLoader>
        {!isDesktopApp && (
          <Banner icon="info" live="off">
            {t('keybinds.pttDesktop')}
          </Banner>
        )}
      </SettingsBlock>
      <SettingsBlock id="us-kb-default" title={t('keybinds.defaultTitle')} description={t('keybinds.defaultHelp')}>
        <ShortcutList />
      </SettingsBlock>
    </>
  )
}

function OwnKeybinds({ keybinds }: { keybinds: readonly Keybind[] }) {
  const { t } = useTranslation('settings')
  const saveSettings = useSaveSettings()
  const [recording, setRecording] = useState<number | 'new' | null>(null)
  const [newAction, setNewAction] = useState<string>('toggleMute')
  const addButton = useAddButton(recording === 'new')

  const save = (change: (newest: readonly Keybind[]) => Keybind[]) => {
    setRecording(null)
    void saveSettings((newest) => ({ keybinds: change(newest.keybinds) }))
  }
  const replace = (index: number, action: string, keys: string[]) =>
    save((newest) => newest.map((keybind, other) => (other === index ? bindingOf(action, keys) : keybind)))

  return (
    <>
      {keybinds.length === 0 && recording !== 'new' && <p className="kb-none">{t('keybinds.none')}</p>}
      {keybinds.length > 0 && (
        <ul className="kb-list" aria-label={t('keybinds.customTitle')}>
          {keybinds.map(({ action, keys }, index) => (
            <li key={index} className="kb-card">
              <ActionSelect value={action} onChange={(next) => replace(index, next, keys)} />
              <KeybindRecorder
                action={action}
                keys={keys}
                recording={recording === index}
                others={keybinds.toSpliced(index, 1)}
                onStart={() => setRecording(index)}
                onCancel={() => setRecording(null)}
                onRecorded={(next) => replace(index, action, next)}
              />
              <IconButton
                icon="delete"
                label={t('keybinds.remove', { action: t(`keybinds.actions.${action}`, { defaultValue: action }) })}
                onClick={() => save((newest) => newest.toSpliced(index, 1))}
              />
            </li>
          ))}
        </ul>
      )}
      {recording === 'new' ? (
        <div className="kb-card">
          <ActionSelect value={newAction} onChange={setNewAction} />
          <KeybindRecorder
            action={newAction}
            keys={[]}
            recording
            others={keybinds}
            onStart={() => {}}
            onCancel={() => setRecording(null)}
            onRecorded={(keys) => save((newest) => [...newest, bindingOf(newAction, keys)])}
          />
        </div>
      ) : (
        <div>
          <Button
            ref={addButton}
            variant="secondary"
            icon="plus"
            disabled={keybinds.length >= MAX_KEYBINDS}
            onClick={() => setRecording('new')}
          >
            {t('keybinds.add')}
          </Button>
        </div>
      )}
    </>
  )
}

/** The button returns when the new binding is recorded or given up, and takes the focus back. */
function useAddButton(isRecording: boolean) {
  const button = useRef<HTMLButtonElement>(null)
  const wasRecording = useRef(false)
  useEffect(() => {
    if (wasRecording.current && !isRecording) button.current?.focus()
    wasRecording.current = isRecording
  }, [isRecording])
  return button
}

function ActionSelect({ value, onChange }: { value: string; onChange: (action: string) => void }) {
  const { t } = useTranslation('settings')
  const [offered] = useState(offeredActions)
  const isOffered = (offered as string[]).includes(value)
  return (
    <SelectField
      label={t('keybinds.action')}
      value={value}
      className="kb-action"
      onChange={(event) => onChange(event.target.value)}
    >
      {offered.map((action) => (
        <option key={action} value={action}>
          {t(`keybinds.actions.${action}`)}
        </option>
      ))}
      {!isOffered && <option value={value}>{t('keybinds.unknownAction')}</option>}
    </SelectField>
  )
}
