import { LIMITS } from '@kelva/contract/limits'
import type { ProfileGalleryItem, UserProfile } from '@kelva/contract/profiles'
import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { useSessionStore } from '../../../core/account/session'
import { useSocialErrorText } from '../../../core/people/conversations'
import { ApiError } from '../../../core/server/api'
import { UPLOAD_RULES, uploadFile, uploadProblem } from '../../../core/server/upload'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import {
  type GalleryEntry,
  markProfilesStale,
  profileKeys,
  putGallery,
  readProfile,
  refreshProfiles,
  updateProfiles,
  useProfile,
} from '../api'
import { inOrder } from '../inOrder'

const OWN_PROFILE = profileKeys.byId('@me')
const MIB = 1024 * 1024

const kept = (pictures: readonly ProfileGalleryItem[]): GalleryEntry[] => pictures.map(({ id }) => ({ id }))

/** The user's own gallery and its changes, one at a time. */
export function useGallery() {
  const { t } = useI18nNamespace('profile')
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  const cache = useQueryClient()
  const ownId = useSessionStore((state) => state.me?.id ?? '')
  const { data: profile, error, refetch } = useProfile('@me')
  const { isBusy, run } = useAction((reason) =>
    reason instanceof ApiError && reason.code === 'ABORTED' ? null : errorText(reason),
  )
  const [progress, setProgress] = useState<{ done: number; total: number } | null>(null)
  const upload = useRef<AbortController>(undefined)
  useEffect(() => () => upload.current?.abort(), [])

  const read = () => cache.getQueryData<UserProfile>(OWN_PROFILE)
  const write = (changes: Partial<UserProfile>) => updateProfiles(cache, ownId, (own) => ({ ...own, ...changes }))

  /**
   * The server expects the complete gallery. So a change is applied to its newest state: another device may have added
   * pictures, or an answer may have been lost. `shown` is displayed meanwhile.
   */
  async function store(
    change: (pictures: readonly ProfileGalleryItem[]) => GalleryEntry[],
    shown?: ProfileGalleryItem[],
  ): Promise<void> {
    const before = shown && read()?.gallery
    if (shown) write({ gallery: shown })
    try {
      const { gallery } = await readProfile('@me')
      write({ gallery: await putGallery(change(gallery)) })
      markProfilesStale(cache)
    } catch (reason) {
      if (before) write({ gallery: before })
      refreshProfiles(cache, ownId)
      throw reason
    }
  }

  function arrange(pictures: readonly ProfileGalleryItem[]) {
    const order = pictures.map(({ id }) => id)
    const shown = pictures.map((picture, position) => ({ ...picture, position }))
    void run(() => store((current) => kept(inOrder(current, order)), shown))
  }

  function remove(id: Snowflake) {
    const without = (pictures: readonly ProfileGalleryItem[]) => pictures.filter((picture) => picture.id !== id)
    void run(() => store((current) => kept(without(current)), without(read()?.gallery ?? [])), {
      done: t('gallery.removed'),
    })
  }

  function add(files: readonly File[]) {
    const taken = files.slice(0, LIMITS.galleryItems - (read()?.gallery.length ?? 0))
    const problem = taken.map((file) => uploadProblem(file, 'gallery')).find(Boolean)
    if (problem) {
      const size = Math.round(UPLOAD_RULES.gallery.maxSize / MIB)
      const title = problem === 'TOO_LARGE' ? t('image.tooLarge', { size }) : t('image.unsupported')
      toast({ id: 'gallery-problem', tone: 'error', title })
      return
    }
    if (taken.length === 0) return
    const controller = new AbortController()
    const { signal } = controller
    upload.current = controller
    void run(
      async () => {
        const uploaded: GalleryEntry[] = []
        for (const file of taken) {
          setProgress({ done: uploaded.length, total: taken.length })
          const { id } = await uploadFile(file, 'gallery', { signal })
          uploaded.push({ attachmentId: id })
        }
        signal.throwIfAborted()
        await store((current) => [...kept(current), ...uploaded])
      },
      { done: t('gallery.added', { count: taken.length }), after: async () => setProgress(null) },
    )
  }

  return {
    /** Absent until it is loaded. */
    pictures: profile?.gallery,
    error: profile ? null : error,
    retry: () => void refetch(),
    isBusy,
    progress,
    arrange,
    remove,
    add,
  }
}
