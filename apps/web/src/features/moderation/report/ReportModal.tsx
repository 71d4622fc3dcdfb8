/*
 * Renders the dialog that sends a report about a message, a community or a user. The chosen
 * reason, the typed details and the target go through `buildReportBody` to `sendReport` inside
 * `submit`. A reply ends in a toast and closes the dialog, while a failure skips both and reaches
 * `DialogError` as text from `reportErrorText`. The chosen reason also drives the notices under
 * the list and the line from `Reviewers` that says who will read the report.
 */
import { LIMITS } from '@kelva/contract/limits'
import { isPlatformOnlyReason, REPORT_REASONS, type ReportReason } from '@kelva/contract/moderation'
import { Banner, Icon, RadioGroup, TextArea, useToast } from '@kelva/ui'
import { useRef, useState } from 'react'
import { type ReportTarget, reportCommunityId } from '../../../core/frame/shellStores'
import { useGatewayStore } from '../../../core/realtime/store'
import { isUnanswered } from '../../../core/server/attempts'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { sendReport } from '../api'
import { useModerationI18n } from '../parts/texts'
import { ReportedTarget } from './ReportedTarget'
import { buildReportBody, reportErrorText } from './reportRequest'
import './report.css'

const TITLE_KEYS = { message: 'titleMessage', community: 'titleCommunity', user: 'titleUser' } as const
/**
 * One limit serves the counter, the check before sending and the number in the error text, so the
 * three cannot disagree.
 */
const DETAILS_MAX = LIMITS.reportDetailsLength

interface ReportModalProps {
  target: ReportTarget
  onClose: () => void
}

/** Reports something to the moderators of a place, or to the platform's team. */
export function ReportModal({ target, onClose }: ReportModalProps) {
  const { t } = useModerationI18n()
  const { toast } = useToast()
  const otherErrorText = useApiErrorText()
  // Refusals specific to reports get their own wording in `reportErrorText`; it hands anything
  // else to `otherErrorText`.
  const { isSending, error, submit } = useSubmission((problem) => reportErrorText(problem, t, otherErrorText))
  const [reason, setReason] = useState<ReportReason | null>(null)
  // Set by an attempt to send without a reason and not reset afterwards. The error needs `!reason`
  // as well, so choosing a reason is enough to remove it.
  const [isReasonMissed, setIsReasonMissed] = useState(false)
  const [details, setDetails] = useState('')
  // Wraps the whole group, because `send` looks up the first radio button through the DOM.
  const reasons = useRef<HTMLDivElement>(null)
  /** An answer was lost: a report that exists by now is the one from this dialog. */
  const mayBeSent = useRef(false)
  // Measures the trimmed text because `buildReportBody` trims before sending: a text of exactly
  // `DETAILS_MAX` characters followed by two spaces can still be sent.
  const isTooLong = details.trim().length > DETAILS_MAX

  async function send() {
    // `canSubmit` looks at the length of the details and not at the reason, so a submission
    // without a reason does arrive here. It is answered with an error and a moved focus instead of
    // a request.
    if (!reason) {
      setIsReasonMissed(true)
      reasons.current?.querySelector<HTMLElement>('[role="radio"]')?.focus()
      return
    }
    await submit(async () => {
      const { id, existing, queue } = await sendReport(buildReportBody(target, reason, details)).catch((problem) => {
        // Has to be noted before the rethrow, since the next attempt reads it. Example: the first
        // request is stored but its answer is lost, and the retry returns `existing: true`. The
        // ref is then true, so the user reads that the report was sent, not that they had reported
        // this earlier. A ref fits because nothing on screen depends on it.
        if (isUnanswered(problem)) mayBeSent.current = true
        throw problem
      })
      // Runs after a successful reply. `existing` with no lost answer gives the neutral "already
      // reported" toast; any other combination gives the success toast, whose title follows the
      // `queue` in the reply and not the guess shown by `Reviewers`.
      toast({
        id: `report-${id}`,
        ...(existing && !mayBeSent.current
          ? { tone: 'info', icon: 'info', title: t('report.already'), sub: t('report.alreadySub') }
          : {
              tone: 'success',
              icon: 'check',
              title: t(queue === 'community' ? 'report.sentCommunity' : 'report.sentPlatform'),
              sub: t('report.sentSub'),
            }),
      })
      onClose()
    })
  }

  return (
    <FormDialog
      size="md"
      title={t(`report.${TITLE_KEYS[target.kind]}`)}
      description={t('report.description')}
      submitLabel={t('report.submit')}
      submitIcon="report"
      canSubmit={!isTooLong}
      isSending={isSending}
      onSubmit={() => void send()}
      onClose={onClose}
    >
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a long message is scrolled by keyboard */}
      <section aria-label={t('report.previewLabel')} tabIndex={0} className="mod-reported">
        <ReportedTarget target={target} />
      </section>
      <div ref={reasons}>
        <div className="dialog-label qv-t-label" aria-hidden="true">
          {t('report.reasonLabel')}
        </div>
        <RadioGroup
          label={t('report.reasonLabel')}
          required
          value={reason}
          onValueChange={setReason}
          options={REPORT_REASONS.map((value) => ({
            value,
            label: t(`reasons.${value}.label`),
            description: t(`reasons.${value}.hint`),
          }))}
          error={isReasonMissed && !reason && t('report.reasonRequired')}
        />
      </div>
      {reason === 'SELF_HARM' && (
        <Banner tone="accent" icon="info" className="mod-report-notice">
          {t('report.selfHarm')}
        </Banner>
      )}
      {reason === 'CHILD_SAFETY' && (
        <Banner tone="accent" icon="shield" className="mod-report-notice">
          {t('report.childSafety')}
        </Banner>
      )}
      <TextArea
        label={t('report.details')}
        placeholder={t('report.detailsPlaceholder')}
        rows={3}
        maxLength={DETAILS_MAX}
        counter
        value={details}
        onChange={(event) => setDetails(event.target.value)}
        error={isTooLong && t('report.detailsTooLong', { max: DETAILS_MAX })}
      />
      <Reviewers target={target} reason={reason} />
      <DialogError text={error} />
    </FormDialog>
  )
}

/** Who will read the report. */
function Reviewers({ target, reason }: { target: ReportTarget; reason: ReportReason | null }) {
  const { t } = useModerationI18n()
  const communityId = reportCommunityId(target)
  // Undefined when the target has no community or the store does not hold it; in the second case
  // the text falls back to `report.thisCommunity`.
  const name = useGatewayStore((state) => (communityId ? state.communities[communityId]?.name : undefined))
  // Without a reason the community counts as the reader, provided there is one. For a user met in
  // community 5, choosing spam keeps that community's moderators, while `CHILD_SAFETY` is a
  // platform-only reason and switches the line to the platform's team.
  const isForCommunity = communityId !== null && !(reason && isPlatformOnlyReason(reason))
  return (
    <p className="mod-reviewers qv-t-sm qv-c-2">
      <Icon name="shield" size={16} />
      {isForCommunity
        ? t('report.reviewCommunity', { community: name ?? t('report.thisCommunity') })
        : t('report.reviewPlatform')}
    </p>
  )
}
