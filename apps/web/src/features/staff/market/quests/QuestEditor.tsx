/*
 * Edits a quest, or makes a new one when none is given. startOf turns the quest into form values,
 * the fields change them, isComplete decides whether they can be saved, and questBody shapes them
 * for the request. The source and the goal type steer the form: a sponsor brings the name field,
 * and a link goal brings the link field. Confirming runs formOver with the newest quest through
 * questBody, adds the reason and refreshes the quests.
 */
import { WEEK_MS } from '@kelva/contract/durations'
import { QUEST_GOAL_TYPES, QUEST_SOURCES, type QuestGoalType, type QuestSource } from '@kelva/contract/staff/choices'
import type { StaffQuest } from '@kelva/contract/staff/market'
import { Input, SelectField } from '@kelva/ui'
import { SwitchRow } from '../../../../shell/settingsKit'
import { ReasonConfirmDialog, StaffNumberField, useStaffI18n, useStaffWrite } from '../../kit'
import { BilingualField } from '../../storefront/BilingualField'
import { DateTimeField } from '../../storefront/DateTimeField'
import { useEditorForm } from '../../storefront/useEditorForm'
import { isWritten, NO_TEXT } from '../../storefront/values'
import { saveQuest, staffMarketKeys } from '../api'
import '../../kit/staffGrids.css'

const HTTPS = /^https:\/\/\S+$/

/**
 * The lowest and highest value of each number field, in this order. The keys must be fields of the
 * form and also have a label under market.quests.fields, because number() uses one name for both.
 * The range of goalValue is the same for all goal types.
 */
const BOUNDS = {
  goalValue: [1, 100_000],
  rewardZel: [1, 100_000],
  budgetZel: [1, 100_000_000],
  perUserLimit: [1, 100],
  minAge: [0, 18],
  minAccountAgeDays: [0, 3650],
} as const

/** The values of a quest, or those of a new one. */
const startOf = (quest: StaffQuest | null) => ({
  source: quest?.source ?? ('PLATFORM' as QuestSource),
  sponsorName: quest?.sponsorName ?? '',
  title: quest?.title ?? NO_TEXT,
  description: quest?.description ?? NO_TEXT,
  linkUrl: quest?.linkUrl ?? '',
  goalType: quest?.goalType ?? ('VOICE_MINUTES' as QuestGoalType),
  goalValue: quest?.goalValue ?? 30,
  rewardZel: quest?.rewardZel ?? 50,
  startsAt: quest?.startsAt ?? new Date().toISOString(),
  endsAt: quest?.endsAt ?? new Date(Date.now() + WEEK_MS).toISOString(),
  budgetZel: quest?.budgetZel ?? 5000,
  perUserLimit: quest?.perUserLimit ?? 1,
  minAge: quest?.minAge ?? 0,
  minAccountAgeDays: quest?.minAccountAgeDays ?? 0,
  enabled: quest?.enabled ?? false,
})
/**
 * Follows from startOf, so a field added there is part of the form and, through the spread in
 * questBody, of the request as well. A new quest begins now, ends WEEK_MS later and stays disabled
 * until somebody turns it on. Its budget of 5000 ZEL covers 100 rewards of 50.
 */
type QuestForm = ReturnType<typeof startOf>

/**
 * Decides about the link in three places: whether the field shows, whether the link is checked,
 * and whether it is sent.
 */
const isLinkQuest = ({ goalType }: QuestForm) => goalType === 'LINK_CLICK_AND_RETURN'
const isSponsored = ({ source }: QuestForm) => source === 'SPONSOR'

/**
 * The budget must pay for at least one reward: with a reward of 50, a budget of 49 fails and 50
 * passes. The start must lie before the end, so equal times fail, and so does a time that cannot
 * be parsed, since a comparison with NaN is false. A link goal is accepted just for a sponsored
 * quest with an HTTPS link, so switching such a quest to another source blocks the save.
 */
const isComplete = (form: QuestForm) =>
  isWritten(form.title) &&
  form.budgetZel >= form.rewardZel &&
  Date.parse(form.startsAt) < Date.parse(form.endsAt) &&
  (!isSponsored(form) || form.sponsorName.trim() !== '') &&
  (!isLinkQuest(form) || (isSponsored(form) && HTTPS.test(form.linkUrl)))

/**
 * A name or link whose field is hidden stays in the form and becomes null just here. Somebody who
 * switches the source away and back therefore finds the sponsor's name again, while a quest
 * without a sponsor is saved without one.
 */
const questBody = (form: QuestForm) => ({
  ...form,
  sponsorName: isSponsored(form) ? form.sponsorName.trim() : null,
  linkUrl: isLinkQuest(form) ? form.linkUrl : null,
})

export function QuestEditor({ quest, onClose }: { quest: StaffQuest | null; onClose: () => void }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  // startOf is passed as it is, so it has to accept null for a new quest.
  const { form, change, formOver } = useEditorForm(quest, startOf)

  // Draws the field for one entry of BOUNDS: number('minAge') reads form.minAge, allows 0 to 18
  // and writes the new value back under the same name. The help text is optional. Limits between
  // two fields, such as budget and reward, are left to isComplete.
  const number = (name: keyof typeof BOUNDS, help?: string) => (
    <StaffNumberField
      label={t(`market.quests.fields.${name}`)}
      help={help}
      value={form[name]}
      min={BOUNDS[name][0]}
      max={BOUNDS[name][1]}
      onValueChange={(value) => change({ [name]: value })}
    />
  )
  /** A quest always has both times, so an emptied field keeps its value. */
  const date = (name: 'startsAt' | 'endsAt') => (
    <DateTimeField
      label={t(`market.quests.fields.${name}`)}
      value={form[name]}
      onValueChange={(instant) => instant && change({ [name]: instant })}
    />
  )
  return (
    <ReasonConfirmDialog
      title={quest ? t('market.quests.editTitle', { name: quest.title.tr }) : t('market.quests.new')}
      description={t('market.quests.dialogLead')}
      confirmLabel={t('actions.save')}
      canConfirm={isComplete(form)}
      onConfirm={(reason) =>
        write(() => saveQuest(quest, (newest) => ({ ...questBody(formOver(newest)), reason })), {
          done: null,
          refresh: [staffMarketKeys.quests],
        })
      }
      onClose={onClose}
    >
      <div className="staff-pair">
        <SelectField
          label={t('market.quests.fields.source')}
          value={form.source}
          onChange={({ currentTarget }) => change({ source: currentTarget.value as QuestSource })}
        >
          {QUEST_SOURCES.map((source) => (
            <option key={source} value={source}>
              {t(`market.quests.sources.${source}`)}
            </option>
          ))}
        </SelectField>
        {isSponsored(form) ? (
          <Input
            label={t('market.quests.fields.sponsorName')}
            value={form.sponsorName}
            maxLength={60}
            onChange={({ target }) => change({ sponsorName: target.value })}
          />
        ) : (
          <span />
        )}
      </div>
      <BilingualField
        label={t('market.quests.fields.title')}
        value={form.title}
        max={80}
        onChange={(title) => change({ title })}
      />
      <BilingualField
        label={t('market.quests.fields.description')}
        value={form.description}
        max={400}
        rows={2}
        counter
        onChange={(description) => change({ description })}
      />
      <div className="staff-pair">
        <SelectField
          label={t('market.quests.fields.goalType')}
          value={form.goalType}
          onChange={({ currentTarget }) => change({ goalType: currentTarget.value as QuestGoalType })}
        >
          {QUEST_GOAL_TYPES.map((type) => (
            <option key={type} value={type}>
              {t(`market.quests.goals.${type}`)}
            </option>
          ))}
        </SelectField>
        {number('goalValue')}
      </div>
      {isLinkQuest(form) && (
        <Input
          type="url"
          label={t('market.quests.fields.linkUrl')}
          help={t('market.quests.help.linkUrl')}
          value={form.linkUrl}
          maxLength={500}
          onChange={({ target }) => change({ linkUrl: target.value.trim() })}
        />
      )}
      <div className="staff-pair">
        {number('rewardZel')}
        {number('budgetZel', t('market.quests.help.budgetZel'))}
        {number('perUserLimit')}
        <span />
        {date('startsAt')}
        {date('endsAt')}
        {number('minAge', t('market.help.minAge'))}
        {number('minAccountAgeDays')}
      </div>
      <SwitchRow
        label={t('market.quests.fields.enabled')}
        checked={form.enabled}
        onChange={(enabled) => change({ enabled })}
      />
    </ReasonConfirmDialog>
  )
}
