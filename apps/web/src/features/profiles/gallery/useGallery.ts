import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { useSessionStore } from '../../../core/account/session'
import { LIMITS } from '../../../core/domain/limits'
import { useSocialErrorText } from '../../../core/people/conversations'
import { ApiError } from '../../../core/server/api'
import { UPLOAD_RULES, uploadFile, uploadProblem } from '../../../core/server/upload'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { type GalleryEntry, markProfilesStale, profileKeys, putGallery, updateProfiles, useProfile } from '../api'
import type { ProfileGalleryItem, UserProfile } from '../records'

const OWN_PROFILE = profileKeys.byId('@me')
const MIB = 1024 * 1024

const kept = (pictures: readonly ProfileGalleryItem[]): GalleryEntry[] => pictures.map(({ id }) => ({ id }))

/** The own gallery and what changes it, one change at a time. */
export function useGallery() {
  const { t } = useI18nNamespace('profile')
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  const cache = useQueryClient()
  const ownId = useSessionStore((state) => state.me?.id ?? '')
  const { data: profile, error, refetch } = useProfile('@me')
  const [isSaving, setIsSaving] = useState(false)
  const [progress, setProgress] = useState<{ done: number; total: number } | null>(null)
  const upload = useRef<AbortController>(undefined)
  useEffect(() => () => upload.current?.abort(), [])

  const read = () => cache.getQueryData<UserProfile>(OWN_PROFILE)?.gallery ?? []
  const write = (gallery: ProfileGalleryItem[]) => updateProfiles(cache, ownId, (own) => ({ ...own, gallery }))

  /** Sends the whole gallery in its order. What the user already sees may be given as `shown`, and goes if it fails. */
  async function saveGallery(entries: readonly GalleryEntry[], shown?: ProfileGalleryItem[]): Promise<boolean> {
    const before = read()
    if (shown) write(shown)
    const written = read()
    setIsSaving(true)
    try {
      write(await putGallery(entries))
      markProfilesStale(cache)
      return true
    } catch (reason) {
      // What the server has told meanwhile is newer than both.
      if (read() === written) write(before)
      toast({ tone: 'error', title: errorText(reason) })
      return false
    } finally {
      setIsSaving(false)
    }
  }

  function arrange(pictures: readonly ProfileGalleryItem[]) {
    const shown = pictures.map((picture, position) => ({ ...picture, position }))
    return saveGallery(kept(shown), shown)
  }

  async function remove(id: string) {
    const others = read().filter((picture) => picture.id !== id)
    if (await arrange(others)) toast({ tone: 'success', title: t('gallery.removed'), id: 'gallery-removed' })
  }

  async function add(files: readonly File[]) {
    const taken = files.slice(0, LIMITS.galleryItems - read().length)
    const problem = taken.map((file) => uploadProblem(file, 'gallery')).find(Boolean)
    if (problem) {
      const size = Math.round(UPLOAD_RULES.gallery.maxSize / MIB)
      const title = problem === 'TOO_LARGE' ? t('image.tooLarge', { size }) : t('image.unsupported')
      return toast({ tone: 'error', title })
    }
    if (taken.length === 0) return
    const controller = new AbortController()
    upload.current = controller
    setProgress({ done: 0, total: taken.length })
    try {
      const uploaded: GalleryEntry[] = []
      for (const file of taken) {
        const { id } = await uploadFile(file, 'gallery', { signal: controller.signal })
        uploaded.push({ attachmentId: id })
        setProgress({ done: uploaded.length, total: taken.length })
      }
      if (controller.signal.aborted) return
      // The gallery as it is by now, not as it was when the upload began.
      const isSaved = await saveGallery([...kept(read()), ...uploaded])
      if (isSaved) toast({ tone: 'success', title: t('gallery.added', { count: uploaded.length }) })
    } catch (reason) {
      if (reason instanceof ApiError && reason.code === 'ABORTED') return
      toast({ tone: 'error', title: errorText(reason) })
    } finally {
      setProgress(null)
    }
  }

  return {
    /** Absent until it has been read. */
    pictures: profile?.gallery,
    error: profile ? null : error,
    retry: () => void refetch(),
    isBusy: isSaving || progress !== null,
    progress,
    arrange,
    remove,
    add,
  }
}
