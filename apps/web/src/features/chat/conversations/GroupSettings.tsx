/*
 * Lets members change a group's picture and name from the side panel. The picture goes from a
 * hidden file input through a check and a crop to the upload, and then to the group. The name is
 * edited in place and saved on Enter or when the field loses focus. Each half has its own busy
 * state, so saving one does not disable the other.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { DmChannel } from '@kelva/contract/records'
import { Button, IconButton, Input, isComposing, useToast } from '@kelva/ui'
import { type KeyboardEvent, useRef, useState } from 'react'
import { updateGroupDm } from '../../../core/people/conversations'
import { type CropRect, uploadFile, uploadProblem } from '../../../core/server/upload'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { GroupDmIcon } from '../../../shell/parts/GroupDmIcon'
import { ImageChooser } from '../../../shell/parts/ImageChooser'
import { useAction } from '../../../shell/parts/useAction'
import { useOwnEscape } from '../../../shell/parts/useOwnEscape'

/**
 * The largest output the cropper may produce, passed on as maxOutput.
 */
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
  const { isBusy, run } = useAction()
  const chooser = useRef<HTMLInputElement>(null)
  // The file that waits to be cropped; null while there is none.
  const [picked, setPicked] = useState<File | null>(null)

  // No file means no problem, so null passes through and clears the choice. A refused file leaves
  // the earlier choice as it was.
  function choose(file: File | null) {
    const problem = file && uploadProblem(file, 'icon')
    if (problem) {
      // Any problem other than the size is told as an unsupported file.
      const title = t(problem === 'TOO_LARGE' ? 'group.iconTooLarge' : 'group.iconUnsupported')
      toast({ id: 'group-icon', tone: 'error', title })
    } else setPicked(file)
  }
  function upload(file: File, crop?: CropRect) {
    // Clears the choice before the work starts, so the cropper does not wait for the upload.
    setPicked(null)
    return run(
      async () => {
        // The upload must come first because the group refers to the picture by the id it returns.
        // If it fails, the group is not changed.
        const { id: iconAttachmentId } = await uploadFile(file, 'icon', { crop })
        await updateGroupDm(conversation.id, { iconAttachmentId })
      },
      { done: t('group.iconSaved') },
    )
  }
  // An explicit null takes the picture away.
  const remove = () => void run(() => updateGroupDm(conversation.id, { iconAttachmentId: null }))

  return (
    <div className="dm-group-picture">
      <GroupDmIcon dm={conversation} size={64} />
      <IconButton
        size="sm"
        icon="image"
        className="dm-group-pick"
        label={t(conversation.iconUrl ? 'group.changeIcon' : 'group.addIcon')}
        disabled={isBusy}
        aria-busy={isBusy || undefined}
        onClick={() => chooser.current?.click()}
      />
      {conversation.iconUrl && (
        <Button variant="ghost" size="sm" disabled={isBusy} onClick={remove}>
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
  // Disabling the field fires a blur event, which must not save a second time.
  const { isBusy, run } = useAction()
  /** The name while it is edited. */
  const [edited, setEdited] = useState<string | null>(null)
  // A group without a name is treated as having an empty one, so it can be compared with the text
  // in the field.
  const stored = conversation.name ?? ''

  // Called by both Enter and blur.
  function commit() {
    // Nothing was edited, or Escape has already thrown the edit away, so a blur saves nothing.
    if (edited === null) return
    const name = edited.trim()
    // With "Team" stored, " Team " is trimmed to the same name and just ends the edit. An emptied
    // field is sent as null, which removes the name. The edit is kept until the action is done, so
    // the old name does not flash up during saving.
    if (name === stored) setEdited(null)
    else void run(() => updateGroupDm(conversation.id, { name: name || null }), { done: () => setEdited(null) })
  }
  function onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    // An Enter that confirms a composed character belongs to the input method and must not save.
    if (event.key !== 'Enter' || isComposing(event)) return
    event.preventDefault()
    commit()
  }
  const field = useRef<HTMLInputElement>(null)
  // Escape is claimed just while there is an edit to drop.
  useOwnEscape(edited !== null, field, () => setEdited(null))
  // An emptied field stays empty while it is edited, because an empty text is not null and does
  // not fall back to the stored name. The placeholder then shows the conversation's title.
  return (
    <Input
      ref={field}
      size="sm"
      label={t('group.name')}
      value={edited ?? stored}
      placeholder={title}
      maxLength={LIMITS.groupNameLength}
      disabled={isBusy}
      onChange={(event) => setEdited(event.target.value)}
      onBlur={commit}
      onKeyDown={onKeyDown}
    />
  )
}
