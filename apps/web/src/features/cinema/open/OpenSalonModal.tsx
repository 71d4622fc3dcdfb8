import type { Snowflake } from '@kelva/contract/records'
import { Button, Icon, Modal, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { useIsShown } from '../../../core/hooks/useIsShown'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { cinemaApi } from '../api'
import { salonErrorText } from '../salonErrorText'
import { FilmChoice } from './FilmChoice'
import { HowChoice } from './HowChoice'
import { SalonRules, SalonSwitches } from './SalonRules'
import { ShowingChoice } from './ShowingChoice'
import { firstChoices, type OpenSalonTarget, type SalonChoices, salonRequest } from './salonPlan'
import { useLinkCheck } from './useLinkCheck'
import './openSalon.css'

interface OpenSalonModalProps {
  target: OpenSalonTarget
  open: boolean
  onOpenChange: (open: boolean) => void
}

/** Opens a cinema salon in a conversation or room. Mount it only while it is open, so that it begins afresh. */
export function OpenSalonModal({ target, open, onOpenChange }: OpenSalonModalProps) {
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  const navigate = useNavigate()
  const isShown = useIsShown()
  const [choices, setChoices] = useState(() => firstChoices(target))
  const [isBusy, setIsBusy] = useState(false)
  const check = useLinkCheck(choices.link)
  const request = salonRequest(target, choices, check.kind === 'ok' ? check.video : null)
  const change = (patch: Partial<SalonChoices>) => setChoices((current) => ({ ...current, ...patch }))

  async function submit() {
    if (!request || isBusy) return
    setIsBusy(true)
    const enter = (salonId: Snowflake) => {
      // Whoever has closed the dialog meanwhile is busy with something else.
      if (!isShown()) return
      onOpenChange(false)
      void navigate(`/cinema/${salonId}`)
    }
    try {
      enter((await cinemaApi.open(request)).id)
    } catch (error) {
      const { reason, salonId } = (error instanceof ApiError && error.details) || {}
      if (reason === 'salon_exists' && typeof salonId === 'string') enter(salonId)
      else if (isShown()) toast({ tone: 'error', title: salonErrorText(error, t('open.failed')) })
    }
    setIsBusy(false)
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
