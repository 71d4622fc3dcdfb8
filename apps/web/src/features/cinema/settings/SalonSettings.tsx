/*
 * Shows the settings dialog of the current salon, with a part for the owner and a part for
 * everyone. Owner controls take their values from the store's salon and send patches through the
 * one save function made in OwnerSettings, which is handed down to the remote holders and the
 * break plan. The personal part uses its own preference hook and never touches that function.
 * Ending the salon also closes this dialog.
 */
import { CINEMA_LIMITS, type RemotePolicy, type Salon } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { Chip, Modal, Segmented } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { SwitchRow } from '../../../shell/settingsKit'
import { useDuckPreference } from '../playback/ducking'
import { useSalonStore } from '../salonStore'
import { BreakPlan } from './BreakPlan'
import { EndSalon } from './EndSalon'
import { type SaveSalon, useSaveSalon } from './useSaveSalon'
import '../panels.css'
import './salonSettings.css'

/**
 * The order here is the order of the options; satisfies makes the compiler refuse a value that is
 * not a RemotePolicy.
 */
const POLICIES = ['all', 'selected', 'owner'] as const satisfies readonly RemotePolicy[]
/**
 * Minutes stored when the break switch goes on; switching it off stores null.
 */
const BREAK_EVERY_MIN = 60

interface SalonSettingsProps {
  open: boolean
  onOpenChange: (open: boolean) => void
}

/** The owner changes the salon for everybody here; every member decides alone what lowers their film. */
export default function SalonSettings({ open, onOpenChange }: SalonSettingsProps) {
  const { t } = useI18nNamespace('cinema')
  const salon = useSalonStore((state) => state.salon)
  const isOwner = useSalonStore((state) => state.me.owner)
  // Must stay below the hooks, which have to run in the same order on every render, with or
  // without a salon.
  if (!salon) return null
  return (
    <Modal
      open={open}
      onOpenChange={onOpenChange}
      title={t(isOwner ? 'settings.title' : 'settings.titleMine')}
      description={t(isOwner ? 'settings.lead' : 'settings.leadMine')}
    >
      <div className="cin-settings">
        {isOwner && <OwnerSettings salon={salon} />}
        <MySettings />
        {isOwner && <EndSalon salon={salon} onClose={() => onOpenChange(false)} />}
      </div>
    </Modal>
  )
}

function OwnerSettings({ salon }: { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  const save = useSaveSalon(salon)
  // One limit serves as the number in the label and as the value saved for on. Off is saved as 0,
  // so the switch tests for more than 0.
  const slowModeSec = CINEMA_LIMITS.showingSlowModeSec
  return (
    <>
      <Group label={t('open.remote')}>
        <Segmented
          label={t('open.remote')}
          options={POLICIES.map((value) => ({ value, label: t(`remotes.${value}`) }))}
          value={salon.remotePolicy}
          onValueChange={(remotePolicy) => void save({ remotePolicy })}
        />
        {salon.remotePolicy === 'selected' && <RemoteHolders chosen={salon.remoteUserIds} save={save} />}
      </Group>
      <div>
        <SwitchRow
          label={t('open.duck')}
          checked={salon.duckEnabled}
          onChange={(duckEnabled) => void save({ duckEnabled })}
        />
        <SwitchRow
          label={t('open.waitAll')}
          checked={salon.waitForAll}
          onChange={(waitForAll) => void save({ waitForAll })}
        />
        <SwitchRow
          label={t('open.intermission')}
          checked={salon.intermissionEveryMin !== null}
          onChange={(isOn) => void save({ intermissionEveryMin: isOn ? BREAK_EVERY_MIN : null })}
        />
      </div>
      {salon.type === 'community' && (
        <Group label={t('settings.showing')}>
          <SwitchRow
            label={t('settings.slowMode', { s: slowModeSec })}
            checked={salon.slowModeSec > 0}
            onChange={(isOn) => void save({ slowModeSec: isOn ? slowModeSec : 0 })}
          />
          <BreakPlan salon={salon} save={save} />
        </Group>
      )}
    </>
  )
}

/** Each press adds or removes one person in the newest list, so two quick ones both take effect. */
function RemoteHolders({ chosen, save }: { chosen: Snowflake[]; save: SaveSalon }) {
  const { t } = useI18nNamespace('cinema')
  const members = useSalonStore((state) => state.members)
  const meId = useSalonStore((state) => state.me.id)
  // This list is shown to the owner alone, so leaving out oneself leaves out the owner.
  const others = members.filter(({ user }) => user.id !== meId)
  if (others.length === 0) return <p className="cin-note">{t('settings.nobodyYet')}</p>
  const holders = new Set(chosen)

  // The direction comes from what the chip showed when pressed, the list from the newest salon.
  // With nobody chosen, quick presses on 11 and 12 give ['11'] and then ['11', '12'], where the
  // rendered list would have lost the first.
  const toggle = (userId: Snowflake) =>
    save(({ remoteUserIds }) => {
      // Taking the id out first also when adding keeps it from appearing twice if another device
      // has added it already.
      const rest = remoteUserIds.filter((id) => id !== userId)
      return { remotePolicy: 'selected', remoteUserIds: holders.has(userId) ? rest : [...rest, userId] }
    })

  return (
    <div role="group" aria-label={t('open.pick')} className="cin-settings-people">
      {others.map(({ user }) => (
        <Chip key={user.id} selected={holders.has(user.id)} onClick={() => void toggle(user.id)}>
          {user.displayName}
        </Chip>
      ))}
    </div>
  )
}

function MySettings() {
  const { t } = useI18nNamespace('cinema')
  // Changed without the save function, so it sends no salon patch and works for guests too.
  const [isDucking, setIsDucking] = useDuckPreference()
  return (
    <Group label={t('settings.mine')}>
      <SwitchRow label={t('settings.mineDuck')} checked={isDucking} onChange={setIsDucking} />
      <p className="cin-note">{t('settings.mineDuckHelp')}</p>
    </Group>
  )
}

/**
 * The label is given twice: aria-label names the group for screen readers, and the paragraph shows
 * it.
 */
const Group = ({ label, children }: { label: string; children: ReactNode }) => (
  <div role="group" aria-label={label} className="cin-settings-group">
    <p className="cin-eyebrow">{label}</p>
    {children}
  </div>
)
