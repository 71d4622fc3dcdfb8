import type { Channel, Snowflake, Thread } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { onAccountChange } from '../../../core/account/accountReset'
import { threadPath } from '../../../core/communities/threadPath'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { ApiError } from '../../../core/server/api'
import { useThreadStore } from '../threads/threadStore'
import { type PendingUpload, usePendingUploadStore } from '../uploads/pendingUploads'
import { clearForumDraft, type ForumDraft } from './forumStorage'

/** The post of each forum that is on its way. Its writer may leave the dialog and come back before the answer. */
const underWay = new Map<Snowflake, Promise<Thread>>()

onAccountChange(() => underWay.clear())

interface NewPostOptions {
  communityId: Snowflake
  forum: Channel
  /** The key of the post's waiting files. */
  uploadKey: string
  /** Runs once the post is out. */
  onPosted: () => void
  onClose: () => void
}

/** Sends a forum post, and keeps its files until it is clear whether they belong to one. */
export function useNewPost({ communityId, forum, uploadKey, onPosted, onClose }: NewPostOptions) {
  const { t } = useTranslation('threads')
  const { toast, dismiss } = useToast()
  const navigate = useNavigate()
  const [isSending, setIsSending] = useState(() => underWay.has(forum.id))
  const isShown = useRef(true)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a post that was left is picked up once
  useEffect(() => {
    isShown.current = true
    const left = underWay.get(forum.id)
    if (left) void follow(left)
    return () => {
      isShown.current = false
      // A post on its way still needs its files, and so does its writer when it fails.
      if (!underWay.has(forum.id)) dropFiles(uploadKey)
    }
  }, [forum.id, uploadKey])

  /** Reports the progress of the post to the component that shows it. */
  async function follow(post: Promise<Thread>) {
    setIsSending(true)
    const thread = await post.catch(() => null)
    if (!isShown.current) return
    setIsSending(false)
    if (!thread) return
    onPosted()
    onClose()
    void navigate(threadPath(communityId, forum.id, thread.id))
  }

  function post({ title, tags, body }: ForumDraft, uploads: readonly PendingUpload[]): Promise<Thread> {
    const content = body.trim()
    const attachmentIds = uploads.flatMap(({ attachment }) => attachment?.id ?? [])
    const message = { content, attachmentIds }
    return useThreadStore.getState().start(forum.id, { name: title.trim(), appliedTags: tags, message })
  }

  function finish(): void {
    usePendingUploadStore.getState().consume(uploadKey)
    clearForumDraft(forum.id)
  }

  /** Repeated failures share one notice. */
  const toastId = `post-${forum.id}`
  function tell(error: unknown) {
    if (error instanceof ApiError && error.code === 'SLOWMODE') {
      const seconds = Math.ceil(error.retryAfter ?? forum.rateLimitPerUser ?? 0)
      toast({ id: toastId, tone: 'warning', title: t('newPost.slowmode', { s: seconds }) })
    } else toast({ id: toastId, tone: 'error', title: actionErrorText(error, t('newPost.failed')) })
  }

  return {
    isSending,
    send(draft: ForumDraft, uploads: readonly PendingUpload[]) {
      if (underWay.has(forum.id)) return
      /** Reports the result of the post, unless somebody else has signed in meanwhile. */
      const end = (settle: () => void) => {
        if (underWay.get(forum.id) !== sent) return
        underWay.delete(forum.id)
        settle()
      }
      dismiss(toastId)
      const sent = post(draft, uploads)
      underWay.set(forum.id, sent)
      void sent.then(
        () => end(finish),
        (error) => end(() => tell(error)),
      )
      void follow(sent)
    },
  }
}

function dropFiles(uploadKey: string): void {
  const { byChannel, remove } = usePendingUploadStore.getState()
  for (const { localId } of byChannel[uploadKey] ?? []) remove(uploadKey, localId)
}
