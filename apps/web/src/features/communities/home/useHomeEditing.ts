import type { CommunityHome, HomeLayout } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useDraft } from '../../../shell/parts/draft'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { useUnsavedGuard } from '../../../shell/parts/useUnsavedGuard'
import { saveHomeLayout } from './api'
import { homeLayoutFrom } from './homeLayout'

export interface HomeEditing {
  isEditing: boolean
  /** The shown layout: the saved one, or the one being edited. Null until the page is loaded. */
  layout: HomeLayout | null
  isDirty: boolean
  isSaving: boolean
  /** Somebody else has changed the layout meanwhile. */
  isOvertaken: boolean
  error: string | null
  /** The user has just tried to leave unsaved changes. */
  isShaking: boolean
  begin: () => void
  change: (patch: Partial<HomeLayout>) => void
  reset: () => void
  save: () => Promise<void>
  /** Closes the editor, unless changes would be lost. */
  finish: () => void
}

/**
 * Editing the layout of a home page. Nothing is sent before it is saved, and what others change meanwhile is kept.
 */
export function useHomeEditing(communityId: Snowflake, home: CommunityHome | undefined): HomeEditing {
  const { t } = useTranslation('community')
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const [isEditing, setIsEditing] = useState(false)
  const { isSending: isSaving, error, setError, submit } = useSubmission(useApiErrorText())

  const layout = home?.layout
  const welcomeText = home?.welcomeText ?? ''
  const saved = useMemo(() => (layout ? homeLayoutFrom(layout, welcomeText) : null), [layout, welcomeText])
  const draft = useDraft(saved)
  const changes = useRef(0)
  const isDirty = isEditing && draft.dirty
  const { shaking, shake } = useUnsavedGuard(isDirty)

  async function save() {
    if (!isEditing || !draft.value) return
    const sent = changes.current
    await submit(async () => {
      await draft.save((_, value) => saveHomeLayout(queryClient, communityId, value))
      // Changes made during the request are not saved yet.
      if (changes.current === sent) setIsEditing(false)
      toast({ tone: 'success', title: t('homeEdit.saved') })
    })
  }

  function reset() {
    draft.reset()
    setError(null)
  }

  return {
    isEditing,
    layout: isEditing ? (draft.value ?? null) : saved,
    isDirty,
    isSaving,
    isOvertaken: draft.isOvertaken,
    error,
    isShaking: shaking,
    begin: () => {
      reset()
      setIsEditing(true)
    },
    change: (patch) => {
      changes.current += 1
      draft.update(patch)
    },
    reset,
    save,
    finish: () => (isDirty ? shake() : setIsEditing(false)),
  }
}
