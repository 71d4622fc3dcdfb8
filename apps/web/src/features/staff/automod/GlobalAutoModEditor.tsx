/*
 * Edits the platform's block list and its messages as one draft, which the tester below also uses
 * before anything is saved. Besides the draft there is a second state, the entries that were
 * refused. The footer gets a wrapped draft, in which the dirty flag, saving and resetting take
 * both states into account.
 */
import { AUTOMOD_LIMITS } from '@kelva/contract/moderation'
import { DEFAULT_BLOCK_MESSAGE, type SettingValues, type StaffSetting } from '@kelva/contract/staff/settings'
import { Banner, Input } from '@kelva/ui'
import { dropRefusedEntries, leadToRefusedEntry, useHasRefusedEntry } from '../../../shell/parts/refusedEntries'
import { SwitchRow } from '../../../shell/settingsKit'
import { AllowListField, DomainsField, KeywordsField, RegexesField } from '../../moderation'
import { useStaffI18n } from '../kit'
import { SettingCard, SettingSaveFooter } from '../settings/SettingCard'
import { useSettingDraft } from '../settings/useSettingDraft'
import { GlobalAutoModTester } from './GlobalAutoModTester'
import '../kit/staffGrids.css'
import './automod.css'

type Value = SettingValues['globalAutomod']

export function GlobalAutoModEditor({ setting }: { setting: StaffSetting<'globalAutomod'> }) {
  const { t } = useStaffI18n()
  const edit = useSettingDraft('globalAutomod', setting)
  const { draft, setDraft } = edit
  // A refused entry counts as an unsaved change, even if the draft itself equals the stored
  // setting.
  const hasRefusedEntry = useHasRefusedEntry()
  // Replaces whole fields of the draft, so a caller that changes one language of the message must
  // copy the other one along.
  const change = (fields: Partial<Value>) => setDraft({ ...draft, ...fields })
  // The allow list does not count here: a switched-on list with nothing but allowed entries still
  // gets the warning. The draft is used, so the warning follows each edit.
  const blocksNothing = [draft.keywords, draft.regexes, draft.domains].every((list) => list.length === 0)
  return (
    <SettingCard
      id="setting-automod"
      title={t('automod.rules')}
      description={t('automod.rulesHelp')}
      setting={setting}
      footer={
        <SettingSaveFooter
          draft={{
            ...edit,
            dirty: edit.dirty || hasRefusedEntry,
            // If leadToRefusedEntry reports an entry, the draft is not saved. Otherwise the
            // promise lasts until the saving is done.
            save: async () => void (leadToRefusedEntry() || (await edit.save())),
            // Both states have to be reset; with a refused entry left over, the form would stay
            // dirty. These properties must follow the spread of edit, or they would be overwritten
            // by it.
            reset() {
              edit.reset()
              dropRefusedEntries()
            },
          }}
          canEdit
        />
      }
    >
      <SwitchRow
        label={t('automod.enabled')}
        description={t('automod.enabledHelp')}
        checked={draft.enabled}
        onChange={(enabled) => change({ enabled })}
      />
      {draft.enabled && blocksNothing && (
        <Banner tone="warning" icon="warning">
          {t('automod.emptyWarning')}
        </Banner>
      )}
      <KeywordsField
        label={t('automod.keywords')}
        values={draft.keywords}
        onValuesChange={(keywords) => change({ keywords })}
      />
      <AllowListField values={draft.allowList} onValuesChange={(allowList) => change({ allowList })} />
      <RegexesField values={draft.regexes} onValuesChange={(regexes) => change({ regexes })} />
      <DomainsField
        label={t('automod.domains')}
        help={t('automod.domainsHelp')}
        values={draft.domains}
        onValuesChange={(domains) => change({ domains })}
      />
      <div className="staff-pair">
        {(['tr', 'en'] as const).map((language) => (
          <Input
            key={language}
            lang={language}
            label={t(language === 'tr' ? 'automod.messageTr' : 'automod.messageEn')}
            placeholder={DEFAULT_BLOCK_MESSAGE[language]}
            maxLength={AUTOMOD_LIMITS.customMessage}
            value={draft.message[language]}
            onChange={(event) => change({ message: { ...draft.message, [language]: event.target.value } })}
          />
        ))}
      </div>
      <GlobalAutoModTester list={draft} isOn={draft.enabled} />
    </SettingCard>
  )
}
