/*
 * Dialogs about one person: confirming a block, confirming the end of a friendship, and editing a
 * private note. The two confirmations share one component and differ in their texts and in the
 * action they run. The note dialog loads the profile first, keeps the user's edit apart from the
 * loaded note, and marks the cached profiles stale after saving. The names in the titles come from
 * usePersonName, which gives an ellipsis until the name is known.
 */
import type { Snowflake } from '@kelva/contract/records'
import { TextArea, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useSocialErrorText } from '../../core/people/conversations'
import { blockUser, removeRelationship } from '../../core/people/relationships'
import { useI18nNamespace } from '../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../shell/parts/AsyncConfirmDialog'
import { FormDialog } from '../../shell/parts/FormDialog'
import { useAction } from '../../shell/parts/useAction'
import { markProfilesStale, saveUserNote, useProfile } from '../profiles'
import { usePersonName } from './usePersonName'

const NOTE_LENGTH = 256

interface UserDialogProps {
  userId: Snowflake
  onClose: () => void
}

export const BlockUserDialog = (props: UserDialogProps) => (
  <PersonQuestion {...props} texts="block" action={blockUser} />
)

export const RemoveFriendDialog = (props: UserDialogProps) => (
  <PersonQuestion {...props} texts="unfriend" action={removeRelationship} />
)

interface PersonQuestionProps extends UserDialogProps {
  /** The group of its texts. */
  texts: 'block' | 'unfriend'
  /**
   * Has to reject when it fails, because the success toast follows as soon as it resolves.
   */
  action: (userId: Snowflake) => Promise<void>
}

function PersonQuestion({ userId, onClose, texts, action }: PersonQuestionProps) {
  const { t } = useI18nNamespace('social')
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  const name = usePersonName(userId)

  // Nothing is caught here: a failed action skips the toast, and the rejection goes on to
  // AsyncConfirmDialog, which also gets `errorText`.
  async function confirm() {
    await action(userId)
    // The id joins action and person, as in block-7, so blocking and unfriending the same person
    // have different ids.
    toast({ id: `${texts}-${userId}`, tone: 'success', title: t(`${texts}.done`, { name }) })
  }
  return (
    <AsyncConfirmDialog
      title={t(`${texts}.title`, { name })}
      description={t(`${texts}.body`, { name })}
      confirmLabel={t(`${texts}.confirm`)}
      destructive
      errorText={errorText}
      onConfirm={confirm}
      onClose={onClose}
    />
  )
}

/** The user's private note about somebody. */
export function UserNoteDialog({ userId, onClose }: UserDialogProps) {
  const { t } = useI18nNamespace('social')
  const errorText = useSocialErrorText()
  const { isBusy, run } = useAction(errorText)
  const cache = useQueryClient()
  const name = usePersonName(userId)
  const profile = useProfile(userId)
  // Null means that nothing was typed yet. An emptied field is '' and counts as an edit, so
  // clearing the note does not bring the loaded text back.
  const [edited, setEdited] = useState<string | null>(null)
  // Goes by the data and not by the error state: an error that comes while a profile is at hand
  // neither disables the field nor is shown.
  const isReady = profile.data !== undefined
  // Until the first edit the field follows the profile, including later reads of it. From then on
  // the edit wins.
  const note = edited ?? profile.data?.note ?? ''

  // The note is trimmed only on saving, so spaces can be typed freely, and a note of nothing but
  // spaces is saved as ''.
  const save = () =>
    void run(() => saveUserNote(cache, userId, note.trim()), {
      // The note is shown from the profile, so the cached profiles are marked stale before the
      // dialog goes away.
      done() {
        markProfilesStale(cache)
        onClose()
        return t('note.saved')
      },
    })
  return (
    <FormDialog
      title={t('note.title', { name })}
      description={t('note.description')}
      submitLabel={t('actions.save')}
      canSubmit={isReady}
      isSending={isBusy}
      onSubmit={save}
      onClose={onClose}
    >
      <TextArea
        // The field gets the focus as soon as it is enabled.
        key={String(isReady)}
        autoFocus={isReady}
        label={t('note.label')}
        placeholder={t('note.placeholder')}
        value={note}
        rows={3}
        maxLength={NOTE_LENGTH}
        counter
        disabled={!isReady}
        error={profile.isError && !isReady ? errorText(profile.error) : undefined}
        onChange={(event) => setEdited(event.target.value)}
      />
    </FormDialog>
  )
}
