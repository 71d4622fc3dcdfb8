/*
 * Sets the type of the salon, who holds the remote, and three switches, all as partial changes to
 * choices that the caller owns. Each type is tested with typeRefusal against the target channel,
 * which disables those that do not fit. When the remote is for selected people, the conversation's
 * recipients appear below to pick from. Picks stay in the choices when the policy changes, but
 * salonRequest sends them only for 'selected'.
 */
import { type RemotePolicy, SALON_TYPES } from '@kelva/contract/cinema'
import { Chip, Segmented } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { SwitchRow } from '../../../shell/settingsKit'
import { ChoiceGroup, Note } from './ChoiceGroup'
import { type OpenSalonTarget, type SalonChoices, typeRefusal } from './salonPlan'

const POLICIES: readonly RemotePolicy[] = ['all', 'selected', 'owner']

interface SalonRulesProps {
  target: OpenSalonTarget
  choices: SalonChoices
  onChange: (change: Partial<SalonChoices>) => void
}

/** The kind of the salon, and who controls the film. */
export function SalonRules({ target, choices, onChange }: SalonRulesProps) {
  const { t } = useI18nNamespace('cinema')
  const { type, remotePolicy } = choices
  // Explains the type that is selected now, not the disabled ones. The type from firstChoices fits
  // its channel, so no note shows at first: a VOICE channel starts with 'friends', while 'duo' and
  // 'community' are refused there.
  const refusal = typeRefusal(type, target)
  return (
    <div className="cin-open-columns">
      <ChoiceGroup label={t('open.type')}>
        <Segmented
          label={t('open.type')}
          value={type}
          onValueChange={(value) => onChange({ type: value })}
          options={SALON_TYPES.map((value) => ({
            value,
            label: t(`types.${value}`),
            disabled: typeRefusal(value, target) !== null,
          }))}
        />
        {refusal && <Note>{t(refusal)}</Note>}
      </ChoiceGroup>
      <ChoiceGroup label={t('open.remote')}>
        <Segmented
          label={t('open.remote')}
          value={remotePolicy}
          onValueChange={(value) => onChange({ remotePolicy: value })}
          options={POLICIES.map((value) => ({ value, label: t(`remotes.${value}`) }))}
        />
        {remotePolicy === 'selected' && <RemoteHolders target={target} choices={choices} onChange={onChange} />}
      </ChoiceGroup>
    </div>
  )
}

/**
 * Without recipients, as in a community, a note takes the place of the chips, and salonRequest
 * accepts an empty list of holders. With recipients, at least one must be picked before the salon
 * can open.
 */
function RemoteHolders({ target: { recipients }, choices: { holders }, onChange }: SalonRulesProps) {
  const { t } = useI18nNamespace('cinema')
  if (!recipients.length) return <Note>{t('open.pickLater')}</Note>
  return (
    <div role="group" aria-label={t('open.pick')} className="cin-open-chips">
      {recipients.map(({ id, displayName }) => {
        const isPicked = holders.includes(id)
        // Taking the clicked id out first serves both directions and keeps it from being listed
        // twice. With holders ['1', '2'], a click on '2' gives ['1'], and a click on '3' gives
        // ['1', '2', '3'].
        const others = holders.filter((holder) => holder !== id)
        return (
          <Chip key={id} selected={isPicked} onClick={() => onChange({ holders: isPicked ? others : [...others, id] })}>
            {displayName}
          </Chip>
        )
      })}
    </div>
  )
}

/**
 * Takes no target, because the three switches are offered alike for every type and channel.
 */
export function SalonSwitches({ choices, onChange }: Omit<SalonRulesProps, 'target'>) {
  const { t } = useI18nNamespace('cinema')
  return (
    <div>
      <SwitchRow label={t('open.duck')} checked={choices.duck} onChange={(duck) => onChange({ duck })} />
      <SwitchRow
        label={t('open.waitAll')}
        checked={choices.waitForAll}
        onChange={(waitForAll) => onChange({ waitForAll })}
      />
      <SwitchRow
        label={t('open.intermission')}
        checked={choices.intermission}
        onChange={(intermission) => onChange({ intermission })}
      />
    </div>
  )
}
