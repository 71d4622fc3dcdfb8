/*
 * Collects a kind, a message and an optional picture, and posts them as one piece of feedback. The
 * picture is uploaded by its own hook as soon as it is chosen, so sending passes on just its
 * attachment id. Success shows a toast and closes the dialog through the shared store; a failure
 * leaves the dialog open with everything typed. Errors of the picture and of sending share one
 * banner.
 */
import { FEEDBACK_KINDS, FEEDBACK_MESSAGE_MAX, FEEDBACK_MESSAGE_MIN, type FeedbackKind } from '@kelva/contract/feedback'
import { Banner, Button, Modal, Segmented, TextArea, useToast } from '@kelva/ui'
import { type ChangeEvent, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ApiError } from '../../core/server/api'
import { apiErrorText } from '../../core/server/errorTexts'
import { DialogForm } from '../parts/DialogForm'
import { useSubmission } from '../parts/useSubmission'
import { closeFeedback, feedbackContext, sendFeedback } from './feedback'
import { useScreenshot } from './useScreenshot'

export function FeedbackDialog() {
  const { t } = useTranslation('common')
  const { toast } = useToast()
  const formId = useId()
  const [kind, setKind] = useState<FeedbackKind>('BUG')
  const [message, setMessage] = useState('')
  // The callback turns a failure into the banner's text: the server's own error where there is
  // one, a general sentence otherwise.
  const { isSending, error, setError, submit } = useSubmission((reason) =>
    reason instanceof ApiError ? apiErrorText(reason) : t('feedback.failed'),
  )
  // Handing over setError puts upload problems into the same banner, and null from the hook clears
  // it when another file is chosen.
  const picture = useScreenshot(setError)
  const text = message.trim()
  // Length counts after trimming, so spaces can't reach the minimum. Progress is null when no
  // upload runs; 0 already means a running one, hence the strict comparison.
  const isReady = text.length >= FEEDBACK_MESSAGE_MIN && picture.progress === null

  function send() {
    // The form's onSubmit leads here too, so the condition of the send button is checked again.
    if (!isReady) return
    void submit(async () => {
      // Without a picture the id is undefined, and spreading undefined adds no attachmentId key to
      // the submission.
      const attachmentId = picture.screenshot?.attachmentId
      await sendFeedback({ kind, message: text, context: feedbackContext(), ...(attachmentId && { attachmentId }) })
      toast({ tone: 'success', title: t('feedback.sent'), sub: t('feedback.sentSub') })
      // Reached only once the request has succeeded: a rejection skips the toast and this call,
      // and the message survives for another try.
      closeFeedback()
    })
  }

  // The send button sits in the footer, outside the form, and submits it through the shared
  // formId. While sending, neither the modal nor the cancel button can close the dialog. The text
  // is also cut in onChange, because maxLength limits only what the user types, not a value set by
  // script.
  return (
    <Modal
      open
      dismissable={!isSending}
      title={t('feedback.title')}
      description={t('feedback.lead')}
      onOpenChange={(open) => !open && closeFeedback()}
      footer={
        <>
          <Button variant="ghost" disabled={isSending} onClick={closeFeedback}>
            {t('actions.cancel')}
          </Button>
          <Button type="submit" form={formId} loading={isSending} disabled={!isReady}>
            {t('feedback.send')}
          </Button>
        </>
      }
    >
      <DialogForm id={formId} className="feedback-form" isSending={isSending} onSubmit={send}>
        <Segmented
          label={t('feedback.kind')}
          value={kind}
          onValueChange={setKind}
          options={FEEDBACK_KINDS.map((value) => ({ value, label: t(`feedback.kinds.${value}`) }))}
        />
        <TextArea
          label={t('feedback.message')}
          placeholder={t(`feedback.placeholders.${kind}`)}
          rows={5}
          autoFocus
          counter
          maxLength={FEEDBACK_MESSAGE_MAX}
          value={message}
          onChange={(event) => setMessage(event.target.value.slice(0, FEEDBACK_MESSAGE_MAX))}
        />
        <Picture {...picture} />
        <p className="feedback-note">{t('feedback.contextNote')}</p>
        {error && (
          <Banner tone="danger" icon="warning" live="assertive">
            {error}
          </Banner>
        )}
      </DialogForm>
    </Modal>
  )
}

/**
 * Shows one of three states, checked in this order: a running upload, a finished picture, the
 * chooser. A failed first upload leaves neither progress nor picture, so the chooser returns.
 */
function Picture({ screenshot, progress, add, remove }: ReturnType<typeof useScreenshot>) {
  const { t } = useTranslation('common')
  const chooser = useRef<HTMLInputElement>(null)

  function choose(event: ChangeEvent<HTMLInputElement>) {
    // The file is taken out before the input is cleared, since clearing also empties its file
    // list. A closed chooser may leave no file, and then nothing is added.
    const [file] = event.target.files ?? []
    // Lets the same file be chosen again.
    event.target.value = ''
    if (file) void add(file)
  }

  if (progress !== null) {
    return (
      <p role="status" className="feedback-note">
        {t('feedback.shotUploading', { percent: progress })}
      </p>
    )
  }
  if (screenshot) {
    return (
      <div className="feedback-shot">
        <img src={screenshot.preview} alt={t('feedback.shotAlt')} />
        <Button variant="ghost" size="sm" icon="delete" onClick={remove}>
          {t('feedback.shotRemove')}
        </Button>
      </div>
    )
  }
  // The file input is hidden, and the visible button opens its chooser by clicking it through the
  // ref.
  return (
    <div>
      <input ref={chooser} type="file" accept="image/png,image/jpeg,image/webp" hidden onChange={choose} />
      <Button variant="secondary" size="sm" icon="image" onClick={() => chooser.current?.click()}>
        {t('feedback.shotAdd')}
      </Button>
    </div>
  )
}
