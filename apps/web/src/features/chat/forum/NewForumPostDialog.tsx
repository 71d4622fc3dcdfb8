/*
 * Collects title, tags, text and files for a new forum post and sends them. The draft lives in
 * useForumDraft and the files in useAttachments, while the component itself keeps the errors and
 * the state of the emoji picker. Edits go through write, which changes the draft and withdraws the
 * error of that field. Submit checks the fields first, then the uploads, and only then calls send;
 * useNewPost gets the draft's clear function as onPosted.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { Channel, Snowflake } from '@kelva/contract/records'
import {
  Button,
  Composer,
  Icon,
  Input,
  isComposing,
  joinClassNames,
  Modal,
  type PickedEmoji,
  useToast,
} from '@kelva/ui'
import { type KeyboardEvent, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EmojiPopover } from '../../../core/frame/shellModules'
import { selectHasChannelPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { DialogForm } from '../../../shell/parts/DialogForm'
import { emojiMarkup } from '../composer/suggestions'
import { useAttachments } from '../composer/useAttachments'
import { useFileDrop } from '../view/useFileDrop'
import { PostTagPicker } from './PostTagPicker'
import { type DraftStatus, useForumDraft } from './useForumDraft'
import { useNewPost } from './useNewPost'
import { useTextInsert } from './useTextInsert'
import './forum.css'

interface NewForumPostDialogProps {
  communityId: Snowflake
  forum: Channel
  onClose: () => void
}

/**
 * A missing key means that the field is fine. Submit counts the keys, so one that is present with
 * undefined would still block the post.
 */
type PostErrors = Partial<Record<'title' | 'body' | 'tags', string>>

/** Writes the opening message of a new forum post. */
export function NewForumPostDialog({ communityId, forum, onClose }: NewForumPostDialogProps) {
  const { t } = useTranslation('threads')
  const { toast } = useToast()
  const bodyId = useId()
  const area = useRef<HTMLTextAreaElement>(null)
  // State and not a ref, so that the popover is rendered again with its anchor once the element
  // exists.
  const [bodyField, setBodyField] = useState<HTMLElement | null>(null)
  const [isPicking, setIsPicking] = useState(false)
  const [errors, setErrors] = useState<PostErrors>({})
  const mayAttach = useGatewayStore((state) => selectHasChannelPermission(state, forum.id, 'ATTACH_FILES'))
  const isModerator = useGatewayStore((state) => selectHasChannelPermission(state, forum.id, 'MANAGE_THREADS'))

  const { draft, status, change, clear } = useForumDraft(forum)
  // Both hooks below get this key, so the files that are added and those that are sent belong
  // together. Forum 42 gives post:42, which keeps the uploads of different forums apart.
  const uploadKey = `post:${forum.id}`
  const files = useAttachments(uploadKey, mayAttach, {
    noPermission: t('newPost.noAttach'),
    limit: t('newPost.attachLimit', { n: LIMITS.attachmentsPerMessage }),
  })
  const { isSending, send } = useNewPost({ communityId, forum, uploadKey, onPosted: clear, onClose })
  // Off while sending, so that no dropped file joins a post already on its way.
  const drop = useFileDrop(mayAttach && !isSending, files.addFiles)

  const tags = forum.availableTags ?? []
  // A tag is demanded only if the user can give at least one. Where all tags are moderated, anyone
  // else could otherwise never fulfil the demand.
  const needsTag = !!forum.forumRequireTag && tags.some((tag) => isModerator || !tag.moderated)

  function write(field: keyof PostErrors, changes: Partial<typeof draft>) {
    change(changes)
    // Removes one key and keeps the rest: with errors for title and body, an edit of the title
    // leaves the one for body.
    setErrors(({ [field]: _, ...others }) => others)
  }
  // Inserted text takes the same way as typed text, so emoji and line breaks also reach the draft
  // and withdraw the error.
  const insert = useTextInsert(area, draft.body, LIMITS.messageLength, (body) => write('body', { body }))

  function submit() {
    // The keyboard can get here too, past the loading state of the button, so a second send is
    // stopped here.
    if (isSending) return
    // A file without text is enough. Uploads count in any state at this point; their status is
    // checked further down.
    const hasBody = draft.body.trim() !== '' || files.uploads.length > 0
    // Spreading false adds nothing, so only fields that fail get a key. All are checked in one go,
    // and the user sees everything that is missing at once.
    const found: PostErrors = {
      ...(!draft.title.trim() && { title: t('newPost.titleRequired') }),
      ...(!hasBody && { body: t('newPost.bodyRequired') }),
      ...(needsTag && draft.tags.length === 0 && { tags: t('newPost.tagRequired') }),
    }
    setErrors(found)
    if (Object.keys(found).length > 0) return
    // Failed files are looked for first, as they would also count as not ready, and waiting does
    // not help them. With one failed and one still uploading, the user is told to remove the
    // failed one.
    if (files.uploads.some((upload) => upload.status === 'failed')) {
      toast({ tone: 'warning', title: t('newPost.removeFailed') })
    } else if (files.uploads.some((upload) => upload.status !== 'ready')) {
      toast({ id: 'wait-uploads', tone: 'info', title: t('newPost.waitUploads') })
    } else send(draft, files.uploads)
  }

  // Enter starts a new line, and with Ctrl or Cmd it submits. Shift+Enter and the Enter that
  // confirms an input method's text are left alone.
  function onBodyKey(event: KeyboardEvent) {
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event)) return
    // Otherwise the box would send.
    event.preventDefault()
    // The browser's own line break was prevented as well, so insert has to add it.
    if (event.ctrlKey || event.metaKey) submit()
    else insert('\n')
  }

  /** Enter in the title must not send the post. */
  function goOn(event: KeyboardEvent) {
    if (event.key !== 'Enter' || isComposing(event)) return
    event.preventDefault()
    area.current?.focus()
  }

  function closePicker() {
    setIsPicking(false)
    // Waits a frame, so that the focus moves after the closing has been handled and typing can go
    // on in the text.
    requestAnimationFrame(() => area.current?.focus())
  }

  // An emoji with a native character goes in as that character, any other as markup.
  const pick = (emoji: PickedEmoji) => insert(emoji.native ?? emojiMarkup(emoji))

  // The line below the text holds either the hint or the error under one id, so aria-describedby
  // stays valid; it becomes an alert only for an error. Without the right to attach, the add
  // button explains this in a toast.
  return (
    <Modal
      open
      onOpenChange={onClose}
      size="lg"
      title={t('newPost.title', { name: forum.name })}
      dismissable={!isSending}
      losesText={false}
      footer={
        <>
          <DraftLine status={status} />
          <Button variant="ghost" disabled={isSending} onClick={onClose}>
            {t('newPost.cancel')}
          </Button>
          <Button loading={isSending} onClick={submit}>
            {t('newPost.submit')}
          </Button>
        </>
      }
    >
      <DialogForm
        isSending={isSending}
        onSubmit={submit}
        className={joinClassNames('forum-new', drop.isOver && 'is-over')}
        {...drop.dropProps}
      >
        <Input
          label={t('newPost.titleLabel')}
          placeholder={t('newPost.titlePlaceholder')}
          maxLength={LIMITS.threadNameLength}
          value={draft.title}
          onChange={(event) => write('title', { title: event.target.value })}
          error={errors.title}
          onKeyDown={goOn}
        />
        {tags.length > 0 && (
          <PostTagPicker
            tags={tags}
            chosen={draft.tags}
            onChange={(chosen) => write('tags', { tags: chosen })}
            required={needsTag}
            mayModerate={isModerator}
            error={errors.tags}
          />
        )}
        <div className={joinClassNames('qv-field', errors.body && 'is-error')}>
          <label className="qv-field-label" htmlFor={bodyId}>
            {t('newPost.body')}
          </label>
          <div ref={setBodyField}>
            <Composer
              ref={area}
              expanded
              gifEnabled={false}
              placeholder={t('newPost.bodyPlaceholder')}
              maxLength={LIMITS.messageLength}
              value={draft.body}
              onValueChange={(body) => write('body', { body })}
              onKeyDown={onBodyKey}
              onSubmit={submit}
              onEmoji={() => setIsPicking((isOpen) => !isOpen)}
              onFiles={mayAttach ? files.addFiles : undefined}
              onAdd={
                mayAttach
                  ? undefined
                  : () => toast({ id: 'upload-rights', tone: 'error', title: t('newPost.noAttach') })
              }
              attachments={files.chips}
              onRemoveAttachment={files.remove}
              onRetryAttachment={files.retry}
              onToggleSpoiler={files.toggleSpoiler}
              inputProps={{
                id: bodyId,
                'aria-label': undefined,
                'aria-invalid': errors.body ? true : undefined,
                'aria-describedby': `${bodyId}-help`,
              }}
            />
          </div>
          <div id={`${bodyId}-help`} className="qv-field-help" role={errors.body ? 'alert' : undefined}>
            {errors.body ?? t('newPost.bodyHint')}
          </div>
        </div>
      </DialogForm>
      <EmojiPopover
        open={isPicking}
        onOpenChange={closePicker}
        anchor={bodyField}
        communityId={communityId}
        channelId={forum.id}
        label={t('newPost.emoji')}
        onPick={pick}
      />
    </Modal>
  )
}

/**
 * For any other status the element stays but is empty, since screen readers announce changes in a
 * live region more reliably when it was there before.
 */
function DraftLine({ status }: { status: DraftStatus }) {
  const { t } = useTranslation('threads')
  return (
    <span className="forum-draft" role="status">
      {status === 'saved' && (
        <>
          <Icon name="check" size={14} />
          {t('newPost.draftSaved')}
        </>
      )}
      {status === 'saving' && t('newPost.draftSaving')}
    </span>
  )
}
