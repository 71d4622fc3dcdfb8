import type { DmChannel } from '@kelva/contract/records'
import { Button, IconButton, Input, isComposing, useToast } from '@kelva/ui'
import { type KeyboardEvent, useRef, useState } from 'react'
import { GROUP_DM_NAME_LENGTH, updateGroupDm } from '../../../core/people/conversations'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { type CropRect, uploadFile, uploadProblem } from '../../../core/server/upload'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { GroupDmIcon } from '../../../shell/parts/GroupDmIcon'
import { ImageChooser } from '../../../shell/parts/ImageChooser'
import { useOwnEscape } from '../../../shell/parts/useOwnEscape'

const ICON_PX = 512

interface GroupSettingsProps {
  conversation: DmChannel
  title: string
}

/** Everybody in a group may change its name and picture. */
export function GroupSettings({ conversation, title }: GroupSettingsProps) {
  const { t } = useI18nNamespace('social')
  return (
    <section className="dm-group-settings" aria-label={t('group.settings')}>
      <GroupPicture conversation={conversation} />
      <GroupName conversation={conversation} title={title} />
    </section>
  )
}

function GroupPicture({ conversation }: { conversation: DmChannel }) {
  const { t } = useI18nNamespace('social')
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const chooser = useRef<HTMLInputElement>(null)
  const [picked, setPicked] = useState<File | null>(null)
  const [isUploading, setIsUploading] = useState(false)
  const fail = (title: string) => toast({ tone: 'error', title })

  function choose(file: File | null) {
    const problem = file && uploadProblem(file, 'icon')
    if (problem) fail(t(problem === 'TOO_LARGE' ? 'group.iconTooLarge' : 'group.iconUnsupported'))
    else setPicked(file)
  }
  async function upload(file: File, crop?: CropRect) {
    setPicked(null)
    setIsUploading(true)
    try {
      const { id: iconAttachmentId } = await uploadFile(file, 'icon', { crop })
      await updateGroupDm(conversation.id, { iconAttachmentId })
      toast({ tone: 'success', title: t('group.iconSaved') })
    } catch (error) {
      fail(errorText(error))
    } finally {
      setIsUploading(false)
    }
  }
  const remove = () =>
    void updateGroupDm(conversation.id, { iconAttachmentId: null }).catch((error) => fail(errorText(error)))

  return (
    <div className="dm-group-picture">
      <GroupDmIcon dm={conversation} size={64} />
      <IconButton
        size="sm"
        icon="image"
        className="dm-group-pick"
        label={t(conversation.iconUrl ? 'group.changeIcon' : 'group.addIcon')}
        disabled={isUploading}
        aria-busy={isUploading || undefined}
        onClick={() => chooser.current?.click()}
      />
      {conversation.iconUrl && (
        <Button variant="ghost" size="sm" disabled={isUploading} onClick={remove}>
          {t('group.removeIcon')}
        </Button>
      )}
      <ImageChooser
        inputRef={chooser}
        upload={{ chosen: picked, choose, send: upload }}
        aspect={1}
        shape="round"
        title={t('group.cropTitle')}
        maxOutput={ICON_PX}
      />
    </div>
  )
}

function GroupName({ conversation, title }: GroupSettingsProps) {
  const { t } = useI18nNamespace('social')
  const { toast } = useToast()
  const errorText = useApiErrorText()
  /** The name while it is edited. */
  const [edited, setEdited] = useState<string | null>(null)
  const [isSaving, setIsSaving] = useState(false)
  // The field loses the focus when it is disabled, which is no second wish to save.
  const saving = useRef(false)
  const stored = conversation.name ?? ''

  async function commit() {
    if (edited === null || saving.current) return
    const name = edited.trim()
    if (name === stored) return setEdited(null)
    saving.current = true
    setIsSaving(true)
    try {
      await updateGroupDm(conversation.id, { name: name || null })
      setEdited(null)
    } catch (error) {
      toast({ tone: 'error', title: errorText(error) })
    } finally {
      saving.current = false
      setIsSaving(false)
    }
  }
  function onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    if (event.key !== 'Enter' || isComposing(event)) return
    event.preventDefault()
    void commit()
  }
  const field = useRef<HTMLInputElement>(null)
  useOwnEscape(edited !== null, field, () => setEdited(null))
  return (
    <Input
      ref={field}
      size="sm"
      label={t('group.name')}
      value={edited ?? stored}
      placeholder={title}
      maxLength={GROUP_DM_NAME_LENGTH}
      disabled={isSaving}
      onChange={(event) => setEdited(event.target.value)}
      onBlur={commit}
      onKeyDown={onKeyDown}
    />
  )
}
