/*
 * Shows the event form as a modal with two steps. useEventForm owns the draft, the current step
 * and the saving; the body, the footer buttons and the submit action are chosen here from its
 * step. A submit means next in the first step and save in the second. Creating starts at the first
 * step, editing at the second.
 */
import { Button, Modal } from '@kelva/ui'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import type { EventModalRequest } from '../../../core/frame/shellStores'
import { useGatewayStore } from '../../../core/realtime/store'
import { DialogForm } from '../../../shell/parts/DialogForm'
import { OvertakenNote } from '../../../shell/parts/OvertakenNote'
import { DetailsStep } from './DetailsStep'
import { PlaceStep } from './PlaceStep'
import { useEventForm } from './useEventForm'
import './eventForm.css'

interface EventFormModalProps {
  request: EventModalRequest
  /**
   * Also called by useEventForm once a save has succeeded, not only on cancel or dismissal.
   */
  onClose: () => void
}

/** Plans an event or changes one: first what it is and where, then everything else. */
export function EventFormModal({ request, onClose }: EventFormModalProps) {
  const { t } = useTranslation('events')
  // The submit buttons stand in the footer, outside the form, and reach it through this id.
  const formId = useId()
  const form = useEventForm(request, onClose)
  const { event, step, isSaving } = form
  const community = useGatewayStore((state) => state.communities[form.communityId]?.name)

  // A new event gets cancel in step 1 and back in step 2. An edited one has both in step 2, since
  // its form opens there.
  const cancel = (
    <Button variant="ghost" disabled={isSaving} onClick={onClose}>
      {t('form.cancel')}
    </Button>
  )
  const back = (
    <Button variant="ghost" disabled={isSaving} onClick={form.back}>
      {t('form.back')}
    </Button>
  )
  // Closing, cancel and back are locked during a save. coverPercent is compared with null because
  // 0 is a running upload too, and save must wait for its attachment id.
  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      size="lg"
      title={t(event ? 'form.editTitle' : 'form.createTitle')}
      description={community && t('form.in', { name: community })}
      dismissable={!isSaving}
      footer={
        <>
          <span className="event-steps" aria-hidden="true">
            <i className={step === 1 ? 'is-on' : undefined} />
            <i className={step === 2 ? 'is-on' : undefined} />
          </span>
          {(step === 1 || event) && cancel}
          {step === 2 && back}
          {step === 1 ? (
            <Button type="submit" form={formId} disabled={!form.canGoOn} iconRight="chevron-right">
              {t('form.next')}
            </Button>
          ) : (
            <Button
              type="submit"
              form={formId}
              loading={isSaving}
              disabled={form.coverPercent !== null}
              // Ignores the second click of a double click on the button that was in this place.
              onClick={(click) => click.detail > 1 && click.preventDefault()}
            >
              {t(event ? 'form.save' : 'form.create')}
            </Button>
          )}
        </>
      }
    >
      <DialogForm id={formId} isSending={isSaving} onSubmit={step === 1 ? form.next : form.save}>
        {step === 1 ? <PlaceStep form={form} /> : <DetailsStep form={form} />}
        <OvertakenNote isOvertaken={form.isOvertaken} />
      </DialogForm>
    </Modal>
  )
}
