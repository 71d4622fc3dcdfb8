import { useToast } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { makeNonce } from '../../../core/messages/window'
import type { Channel, Snowflake } from '../../../core/records'
import { ApiError } from '../../../core/server/api'
import { useThreadStore } from '../threads/threadStore'
import { type PendingUpload, usePendingUploadStore } from '../uploads/pendingUploads'
import { actionErrorText } from '../view/actionErrorText'
import type { ForumDraft } from './forumStorage'

interface NewPostOptions {
  communityId: Snowflake
  forum: Channel
  /** Where the post's files wait. */
  uploadKey: string
  /** Runs once the post is out. */
  onPosted: () => void
  onClose: () => void
}

/** Sends a forum post, and looks after its files until it is clear whether they belong to one. */
export function useNewPost({ communityId, forum, uploadKey, onPosted, onClose }: NewPostOptions) {
  const { t } = useTranslation('threads')
  const { toast } = useToast()
  const navigate = useNavigate()
  const [isSending, setIsSending] = useState(false)
  const sending = useRef(false)
  const isShown = useRef(true)
  const lastTry = useRef({ post: '', nonce: '' })

  useEffect(() => {
    isShown.current = true
    return () => {
      isShown.current = false
      // A post on its way may still need its files.
      if (!sending.current) dropFiles(uploadKey)
    }
  }, [uploadKey])

  async function send({ title, tags, body }: ForumDraft, uploads: readonly PendingUpload[]) {
    if (sending.current) return
    const content = body.trim()
    const attachmentIds = uploads.flatMap(({ attachment }) => attachment?.id ?? [])
    const post = { name: title.trim(), appliedTags: tags }
    // The same post once more is the same message: its first answer may have been lost on the way.
    const written = JSON.stringify([post, content, attachmentIds])
    if (lastTry.current.post !== written) lastTry.current = { post: written, nonce: makeNonce() }
    const message = { content, nonce: lastTry.current.nonce, attachmentIds }
    sending.current = true
    setIsSending(true)
    try {
      const thread = await useThreadStore.getState().start(forum.id, { ...post, message })
      usePendingUploadStore.getState().consume(uploadKey)
      onPosted()
      if (!isShown.current) return
      onClose()
      void navigate(`/c/${communityId}/${forum.id}/threads/${thread.id}`)
    } catch (error) {
      if (error instanceof ApiError && error.code === 'SLOWMODE') {
        const seconds = Math.ceil(error.retryAfter ?? forum.rateLimitPerUser ?? 0)
        toast({ tone: 'warning', title: t('newPost.slowmode', { s: seconds }) })
      } else toast({ tone: 'error', title: actionErrorText(error, t('newPost.failed')) })
      if (!isShown.current) dropFiles(uploadKey)
    } finally {
      sending.current = false
      setIsSending(false)
    }
  }

  return { isSending, send }
}

function dropFiles(uploadKey: string): void {
  const { byChannel, remove } = usePendingUploadStore.getState()
  for (const { localId } of byChannel[uploadKey] ?? []) remove(uploadKey, localId)
}
