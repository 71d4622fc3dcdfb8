import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { type ComposerAttachment, useToast } from '@kelva/ui'
import { useCallback, useMemo, useRef } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { type PendingUpload, usePendingUploadStore } from '../uploads/pendingUploads'

const PROBLEM_TOAST_MS = 6000
const NO_UPLOADS: PendingUpload[] = []

interface AttachmentWords {
  noPermission: string
  limit: string
}

/**
 * The files of the next message, uploaded while it is written. The key is the conversation's, or one of the caller's
 * own. `words` replace the texts about messages.
 */
export function useAttachments(channelId: Snowflake, mayAttach: boolean, words?: AttachmentWords) {
  const { t } = useI18nNamespace('chat')
  const { toast } = useToast()
  const uploads = usePendingUploadStore((state) => state.byChannel[channelId]) ?? NO_UPLOADS
  const { add, remove, retry, toggleSpoiler } = usePendingUploadStore.getState()
  const chooser = useRef<HTMLInputElement>(null)

  const chips = useMemo(
    () =>
      uploads.map(
        ({ localId, file, previewUrl, progress, status, spoiler }): ComposerAttachment => ({
          id: localId,
          name: file.name,
          src: previewUrl,
          progress,
          error: status === 'failed',
          spoiler,
        }),
      ),
    [uploads],
  )

  /** Returns whether all files were taken. */
  function addFiles(files: readonly File[]): boolean {
    if (files.length === 0) return false
    if (!mayAttach) {
      toast({ id: 'upload-rights', tone: 'error', title: words?.noPermission ?? t('upload.noPermission') })
      return false
    }
    const problems = new Set(add(channelId, files))
    for (const problem of problems) {
      const limit = words?.limit ?? t('upload.limit', { n: LIMITS.attachmentsPerMessage })
      const title = problem === 'LIMIT' ? limit : problem
      toast({ id: `upload-${problem}`, tone: 'error', title, duration: PROBLEM_TOAST_MS })
    }
    return problems.size === 0
  }

  return {
    uploads,
    chips,
    // These keep their identity, so that the progress of one file renders only its own chip.
    remove: useCallback((id: string) => remove(channelId, id), [remove, channelId]),
    retry: useCallback((id: string) => retry(channelId, id), [retry, channelId]),
    toggleSpoiler: useCallback((id: string) => toggleSpoiler(channelId, id), [toggleSpoiler, channelId]),
    addFiles,
    choose: () => chooser.current?.click(),
    chooser: (
      <input
        ref={chooser}
        type="file"
        multiple
        hidden
        onChange={({ currentTarget: input }) => {
          addFiles([...(input.files ?? [])])
          // Otherwise the same file could not be chosen twice.
          input.value = ''
        }}
      />
    ),
  }
}
