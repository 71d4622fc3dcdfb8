import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { CommunityHome, HomeLayout } from '../../../core/communities/communityRecords'
import type { Snowflake } from '../../../core/records'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useSubmission } from '../../../shell/useSubmission'
import { useUnsavedGuard } from '../../../shell/useUnsavedGuard'
import { saveHomeLayout } from './api'
import { homeLayoutFrom, isHomeLayoutChanged } from './homeLayout'

export interface HomeEditing {
  isEditing: boolean
  /** The layout to draw: the saved one, or the one that is being worked on. Null before there is a page. */
  layout: HomeLayout | null
  isDirty: boolean
  isSaving: boolean
  error: string | null
  /** Somebody has just tried to leave unsaved changes behind. */
  isShaking: boolean
  begin: () => void
  change: (patch: Partial<HomeLayout>) => void
  reset: () => void
  save: () => Promise<void>
  /** Leaves the editor, unless something would be lost. */
  finish: () => void
}

/** Working on the arrangement of a home page. Nothing is sent before it is saved. */
export function useHomeEditing(communityId: Snowflake, home: CommunityHome | undefined): HomeEditing {
  const { t } = useTranslation('community')
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const [draft, setDraft] = useState<HomeLayout | null>(null)
  const { isSending: isSaving, error, setError, submit } = useSubmission(useApiErrorText())

  const layout = home?.layout
  const welcomeText = home?.welcomeText ?? ''
  const saved = useMemo(() => (layout ? homeLayoutFrom(layout, welcomeText) : null), [layout, welcomeText])
  const isDirty = draft !== null && saved !== null && isHomeLayoutChanged(draft, saved)
  const { shaking, shake } = useUnsavedGuard(isDirty)

  async function save() {
    if (!draft) return
    await submit(async () => {
      await saveHomeLayout(queryClient, communityId, draft)
      // What was changed while the request ran is not saved yet.
      setDraft((current) => (current === draft ? null : current))
      toast({ tone: 'success', title: t('homeEdit.saved') })
    })
  }

  return {
    isEditing: draft !== null,
    layout: draft ?? saved,
    isDirty,
    isSaving,
    error,
    isShaking: shaking,
    begin: () => setDraft(saved),
    change: (patch) => setDraft((current) => current && { ...current, ...patch }),
    reset: () => {
      setDraft(saved)
      setError(null)
    },
    save,
    finish: () => (isDirty ? shake() : setDraft(null)),
  }
}
