/*
 * Builds the privacy page from the loaded settings. The radio groups and the visibility switches
 * are generated from two tables, CHOICES and VISIBILITY, which tie a preference to its text keys;
 * a change is saved as a patch that names just that preference. Blocked users come from the
 * gateway store instead, and the data export has its own card. Account deletion is not done here:
 * the page links to the account settings.
 */
import type { PrivacyPrefs, UserSettings } from '@kelva/contract/userSettings'
import { RadioGroup } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { useSaveSettings } from '../../../core/account/userSettings'
import { DataExportCard } from '../../../shell/parts/DataExportCard'
import { SettingsBlock, SettingsLoader, SwitchRow } from '../../../shell/settingsKit'
import { BlockedUsersBlock } from './BlockedUsersBlock'

/** Who may contact the user, what others can see, and what happens to the user's data. */
export function PrivacySection() {
  // The deletion link uses replace, so the account page takes this page's place in the history and
  // going back does not return here.
  const { t } = useTranslation('settings')
  return (
    <SettingsLoader>
      {(settings) => (
        <>
          <StreamerBlock settings={settings} />
          <ChoiceBlocks prefs={settings.privacy} />
          <VisibilityBlock prefs={settings.privacy} />
          <BlockedUsersBlock />
          <SettingsBlock id="us-export" title={t('privacy.export.title')} description={t('privacy.export.help')}>
            <DataExportCard />
          </SettingsBlock>
          <SettingsBlock id="us-deletion" title={t('privacy.deletionTitle')} description={t('privacy.deletionHelp')}>
            <div>
              <Link to="/settings/account#us-account-danger" replace className="qv-btn qv-btn--secondary qv-btn--sm">
                {t('privacy.deletionLink')}
              </Link>
            </div>
          </SettingsBlock>
        </>
      )}
    </SettingsLoader>
  )
}

/**
 * Streamer mode lies at the top level of the settings, not under privacy, so this block takes the
 * whole settings and its patch has no privacy group.
 */
function StreamerBlock({ settings: { streamerMode } }: { settings: UserSettings }) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  return (
    <SettingsBlock id="us-streamer" title={t('privacy.streamerTitle')} description={t('privacy.streamerHelp')}>
      <SwitchRow
        label={t('privacy.streamer')}
        description={t('privacy.streamerHides')}
        checked={streamerMode}
        onChange={(next) => void save({ streamerMode: next })}
      />
    </SettingsBlock>
  )
}

/**
 * Ties one privacy field to the options offered for it. Field is a type parameter so that values
 * can be limited to what this very field accepts.
 */
interface Choice<Field extends keyof PrivacyPrefs> {
  id: string
  /** The key of the block's texts. */
  block: string
  field: Field
  /** The group of texts for the options. */
  texts: string
  /**
   * Names the group of texts that explain the options. Without it the options have no description,
   * as for friend requests.
   */
  hints?: string
  values: readonly (PrivacyPrefs[Field] & string)[]
}

/**
 * Returns its argument unchanged and exists for the types: each call infers Field from the entry,
 * so the values are checked against that field. A plain array typed with the union of fields would
 * also accept an option that belongs to another field.
 */
const choice = <Field extends keyof PrivacyPrefs>(made: Choice<Field>) => made

const CHOICES = [
  choice({
    id: 'us-dm',
    block: 'dm',
    field: 'dmFrom',
    texts: 'dmFrom',
    hints: 'dmFromHints',
    values: ['everyone', 'community', 'friends'],
  }),
  choice({
    id: 'us-friends',
    block: 'friend',
    field: 'friendRequestsFrom',
    texts: 'friendFrom',
    values: ['everyone', 'friends-of-friends', 'community'],
  }),
  choice({
    id: 'us-scan',
    block: 'scan',
    field: 'messageScan',
    texts: 'scan',
    hints: 'scanHints',
    values: ['all', 'non-friends', 'off'],
  }),
  choice({
    id: 'us-media',
    block: 'media',
    field: 'sensitiveMedia',
    texts: 'media',
    hints: 'mediaHints',
    values: ['block', 'blur', 'show'],
  }),
]

function ChoiceBlocks({ prefs }: { prefs: PrivacyPrefs }) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  // Text keys are put together from the entry. For us-dm the title is privacy.dmTitle, the help
  // privacy.dmHelp, and the first option privacy.dmFrom.everyone with its hint in
  // privacy.dmFromHints.everyone. A new option needs these texts too.
  return CHOICES.map(({ id, block, field, texts, hints, values }) => (
    <SettingsBlock key={id} id={id} title={t(`privacy.${block}Title`)} description={t(`privacy.${block}Help`)}>
      <RadioGroup<string>
        label={t(`privacy.${block}Title`)}
        value={prefs[field]}
        options={values.map((value) => ({
          value,
          label: t(`privacy.${texts}.${value}`),
          description: hints && t(`privacy.${hints}.${value}`),
        }))}
        onValueChange={(value) => void save({ privacy: { [field]: value } })}
      />
    </SettingsBlock>
  ))
}

/**
 * Pairs the preference with its text key, because the two can differ: discoverableByEmail uses the
 * texts discoverable and discoverableHelp. The const assertion keeps the exact names, which lets
 * prefs be indexed with them.
 */
const VISIBILITY = [
  ['showActivity', 'showActivity'],
  ['discoverableByEmail', 'discoverable'],
  ['readReceipts', 'readReceipts'],
] as const

/**
 * The computed key puts one field in the patch, so switching readReceipts does not send the other
 * two along with possibly outdated values.
 */
function VisibilityBlock({ prefs }: { prefs: PrivacyPrefs }) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  return (
    <SettingsBlock id="us-visibility" title={t('privacy.visibilityTitle')}>
      {VISIBILITY.map(([field, texts]) => (
        <SwitchRow
          key={field}
          label={t(`privacy.${texts}`)}
          description={t(`privacy.${texts}Help`)}
          checked={prefs[field]}
          onChange={(next) => void save({ privacy: { [field]: next } })}
        />
      ))}
    </SettingsBlock>
  )
}
