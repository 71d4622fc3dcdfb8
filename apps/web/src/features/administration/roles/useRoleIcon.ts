import type { RoleListEntry } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useIsShown } from '../../../core/hooks/useIsShown'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { attachmentOf, type ImageChange, useImageUpload } from '../../../shell/parts/useImageUpload'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { useUploadTexts } from '../useUploadTexts'
import { patchRole } from './api'

const TOAST = 'cs-role-icon'

/** The icon of a role, which changes at once and not with the rest. */
export function useRoleIcon(communityId: Snowflake, role: RoleListEntry) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const isShown = useIsShown()
  const errorText = useApiErrorText()
  const { isSending, error, setError, submit } = useSubmission(failed)
  const upload = useImageUpload('icon', { ...useUploadTexts(), failed }, save, true)

  /** If the user has opened another role, a notice reports it. */
  function failed(reason: unknown): string {
    const text = errorText(reason)
    if (!isShown()) toast({ id: TOAST, tone: 'error', title: text })
    return text
  }

  function save(change: ImageChange) {
    void submit(async () => {
      await patchRole(communityId, role, { iconAttachmentId: attachmentOf(change) })
      const title = t(change.kind === 'set' ? 'roles.iconSaved' : 'roles.iconRemoved', { name: role.name })
      toast({ id: TOAST, tone: 'success', title })
    })
  }

  function choose(file: File | null) {
    setError(null)
    upload.choose(file)
  }

  return {
    chosen: upload.chosen,
    choose,
    send: upload.send,
    remove: () => {
      choose(null)
      save({ kind: 'remove' })
    },
    isBusy: isSending || upload.percent !== null,
    error: upload.error ?? error,
  }
}

export type RoleIconChange = ReturnType<typeof useRoleIcon>
