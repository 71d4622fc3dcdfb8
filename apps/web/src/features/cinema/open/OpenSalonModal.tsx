/*
 * Keeps all choices of the dialog in one state object and turns them into a request on each
 * render. The sections receive that object and send back partial changes, which are merged into
 * it, while a link check beside them supplies the video. salonRequest gives null while something
 * is missing, and that one result both disables the submit button and stops submit. Once a salon
 * is open, the dialog closes and the app goes to the salon's page.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, Icon, Modal } from '@kelva/ui'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { useIsShown } from '../../../core/hooks/useIsShown'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { cinemaApi } from '../api'
import { FilmChoice } from './FilmChoice'
import { HowChoice } from './HowChoice'
import { SalonRules, SalonSwitches } from './SalonRules'
import { ShowingChoice } from './ShowingChoice'
import { firstChoices, type OpenSalonTarget, type SalonChoices, salonRequest } from './salonPlan'
import { useLinkCheck } from './useLinkCheck'
import './openSalon.css'

/** Somebody has opened a salon here already: perhaps this person, by a request whose answer was lost. */
function existingSalon(error: unknown): { id: Snowflake } {
  // An error of another kind, or one without details, falls back to an empty object, so both names
  // are undefined and the error is thrown again.
  const { reason, salonId } = (error instanceof ApiError && error.details) || {}
  if (reason === 'salon_exists' && typeof salonId === 'string') return { id: salonId }
  throw error
}

interface OpenSalonModalProps {
  target: OpenSalonTarget
  open: boolean
  onOpenChange: (open: boolean) => void
}

/** Opens a cinema salon in a conversation or room. Mount it only while it is open, so that its choices are reset. */
export function OpenSalonModal({ target, open, onOpenChange }: OpenSalonModalProps) {
  const { t } = useI18nNamespace('cinema')
  const navigate = useNavigate()
  const isShown = useIsShown()
  // Computed once, on mount; a later change of the target would leave these choices as they are.
  const [choices, setChoices] = useState(() => firstChoices(target))
  // An error is not shown to people who have closed the dialog meanwhile.
  const { isBusy, run } = useAction((reason) => (isShown() ? actionErrorText(reason, t('open.failed')) : null))
  const check = useLinkCheck(choices.link)
  // Only a finished check counts: while it runs or after it has failed, a salon that plays a video
  // has no request.
  const request = salonRequest(target, choices, check.kind === 'ok' ? check.video : null)
  // Merges into the latest state and not the rendered one, so two changes before the next render
  // do not undo each other.
  const change = (patch: Partial<SalonChoices>) => setChoices((current) => ({ ...current, ...patch }))

  async function submit() {
    if (!request) return
    await run(async () => {
      // A salon that exists already counts as success: its id takes the place of a new one, and
      // the user is led there.
      const { id } = await cinemaApi.open(request).catch(existingSalon)
      // Whoever has closed the dialog while the request ran is not moved to another page.
      if (!isShown()) return
      onOpenChange(false)
      void navigate(`/cinema/${id}`)
    })
  }

  return (
    <Modal
      open={open}
      onOpenChange={onOpenChange}
      size="xl"
      title={t('open.title')}
      description={t('open.lead')}
      footer={
        <>
          <p className="qv-t-caption qv-c-3 cin-open-legal">
            <Icon name="info" size={16} />
            {t('open.legal')}
          </p>
          <Button size="lg" variant="ghost" onClick={() => onOpenChange(false)}>
            {t('open.cancel')}
          </Button>
          <Button size="lg" icon="film" disabled={!request} loading={isBusy} onClick={() => void submit()}>
            {t('open.submit')}
          </Button>
        </>
      }
    >
      <div className="cin-open">
        <p className="qv-t-micro qv-c-3">{t('open.eyebrow', { place: target.place })}</p>
        <HowChoice choices={choices} onChange={(how) => change({ how })} />
        <FilmChoice choices={choices} check={check} onChange={change} />
        <SalonRules target={target} choices={choices} onChange={change} />
        {choices.type === 'community' && <ShowingChoice target={target} choices={choices} onChange={change} />}
        <SalonSwitches choices={choices} onChange={change} />
      </div>
    </Modal>
  )
}
