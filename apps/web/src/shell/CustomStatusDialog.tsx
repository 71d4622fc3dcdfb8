import { LIMITS } from '@kelva/contract/limits'
import type { User } from '@kelva/contract/records'
import {
  CUSTOM_STATUS_CLEAR_PRESETS,
  type CustomStatusClearPreset,
  customStatusExpiry,
} from '@kelva/contract/userSettings'
import { Button, Icon, IconButton, Input, Modal, Segmented } from '@kelva/ui'
import { useEffect, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { takeMe } from '../core/account/takeMe'
import { EmojiPopover } from '../core/frame/shellModules'
import { serverNow } from '../core/gateway/serverNow'
import { api } from '../core/server/api'
import { DialogForm } from './parts/DialogForm'
import { useAction } from './parts/useAction'
import './shell.css'

interface CustomStatusDialogProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  me: User
}

/** The user's custom status, and its end. */
export function CustomStatusDialog({ open, onOpenChange, me }: CustomStatusDialogProps) {
  const { t } = useTranslation('shell')
  const formId = useId()
  const [emoji, setEmoji] = useState('')
  const [text, setText] = useState('')
  const [clearAfter, setClearAfter] = useState<CustomStatusClearPreset>('today')
  const { isBusy: isSaving, run } = useAction()
  const [picker, setPicker] = useState<HTMLElement | null>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a status that changes meanwhile must not undo what is typed.
  useEffect(() => {
    if (!open) return setPicker(null)
    setEmoji(me.customStatus?.emoji ?? '')
    setText(me.customStatus?.text ?? '')
  }, [open])

  async function send() {
    const expiresAt = customStatusExpiry(clearAfter, new Date(await serverNow()))
    const customStatus = text || emoji ? { emoji: emoji || null, text, expiresAt } : null
    await takeMe(() => api.patch<User>('/users/@me', { customStatus }))
  }
  const save = () => {
    void run(send, {
      done() {
        onOpenChange(false)
        return t('customStatus.saved')
      },
    })
  }

  return (
    <Modal
      open={open}
      onOpenChange={onOpenChange}
      title={t('customStatus.title')}
      size="sm"
      dismissable={!isSaving}
      footer={
        <Button type="submit" form={formId} loading={isSaving}>
          {t('customStatus.save')}
        </Button>
      }
    >
      <DialogForm id={formId} className="shell-status-form" isSending={isSaving} onSubmit={save}>
        <div className="qv-field">
          <span className="qv-field-label">{t('customStatus.emoji')}</span>
          <div className="shell-status-emoji">
            <button
              type="button"
              className="shell-status-pick"
              aria-label={emoji ? t('customStatus.emojiChange', { emoji }) : t('customStatus.emojiPick')}
              aria-haspopup="dialog"
              aria-expanded={picker !== null}
              onClick={(event) => setPicker(event.currentTarget)}
            >
              {emoji || <Icon name="reaction" size={20} />}
            </button>
            {emoji && (
              <IconButton size="sm" icon="close" label={t('customStatus.emojiClear')} onClick={() => setEmoji('')} />
            )}
          </div>
          <EmojiPopover
            open={picker !== null}
            onOpenChange={() => setPicker(null)}
            anchor={picker}
            label={t('customStatus.emojiPick')}
            side="bottom"
            align="start"
            unicodeOnly
            onPick={({ native }) => setEmoji(native ?? '')}
          />
        </div>
        <Input
          label={t('customStatus.text')}
          placeholder={t('customStatus.placeholder')}
          maxLength={LIMITS.customStatusLength}
          autoFocus
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
        <div className="qv-field">
          <span className="qv-field-label">{t('customStatus.clearAfter')}</span>
          <Segmented
            label={t('customStatus.clearAfter')}
            value={clearAfter}
            onValueChange={setClearAfter}
            options={CUSTOM_STATUS_CLEAR_PRESETS.map((value) => ({ value, label: t(`customStatus.${value}`) }))}
          />
        </div>
      </DialogForm>
    </Modal>
  )
}
