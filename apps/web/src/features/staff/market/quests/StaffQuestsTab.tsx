/*
 * Shows the quests in a table and opens the dialogs that create, edit or verify one. A single
 * piece of state says which dialog is open and for which quest, so two can't be open together.
 * Rows report just the kind of action, and the tab adds the quest to it. The permission to manage
 * the market decides whether rows receive that callback at all.
 */
import type { StaffQuest } from '@kelva/contract/staff/market'
import { Badge, Banner, Button, EmptyState } from '@kelva/ui'
import { useState } from 'react'
import { recordRow } from '../../../../shell/parts/recordRow'
import { formatStaffNumber, StaffBlock, StaffData, StaffTable, useStaffI18n, useStaffPermission } from '../../kit'
import { storedSetting, useStaffSettings } from '../../settings/api'
import { useStaffQuests } from '../api'
import { Thing } from '../Thing'
import { useNameIn } from '../useNameIn'
import { QuestEditor } from './QuestEditor'
import { QuestVerifyDialog } from './QuestVerifyDialog'

/**
 * A null quest under 'edit' means a new one. 'verify' has no such case, because a completion needs
 * an existing quest.
 */
type Doing = { kind: 'edit'; quest: StaffQuest | null } | { kind: 'verify'; quest: StaffQuest }

/** The quests that earn ZEL, and their costs. */
export function StaffQuestsTab() {
  const { t } = useStaffI18n()
  // Controls three things that belong together: the button for a new quest, the hidden-label
  // column and the callback given to the rows. If the column and the callback disagreed, the
  // header and the rows would have different numbers of cells.
  const canEdit = useStaffPermission('market.manage')
  const query = useStaffQuests()
  const settings = useStaffSettings()
  // Null while no dialog is open. Closing unmounts the dialog, so the state inside it, such as a
  // typed user name, starts afresh the next time.
  const [doing, setDoing] = useState<Doing | null>(null)
  const close = () => setDoing(null)
  // The comparison is with false itself, not with any falsy value. While the settings are loading,
  // or when nothing is stored, the left side is undefined and the sponsor banner stays away.
  const hidesSponsors = storedSetting(settings.data, 'economy')?.value.sponsorQuestsEnabled === false
  return (
    <StaffData query={query} rows={4}>
      {({ quests }) => (
        <StaffBlock
          title={t('market.quests.title')}
          titleId="staff-market-quests"
          lead={t('market.quests.lead')}
          actions={
            canEdit && (
              <Button size="sm" icon="plus" onClick={() => setDoing({ kind: 'edit', quest: null })}>
                {t('market.quests.new')}
              </Button>
            )
          }
        >
          {hidesSponsors && quests.some(({ source }) => source === 'SPONSOR') && (
            <Banner tone="warning" icon="info">
              {t('market.quests.sponsorOff')}
            </Banner>
          )}
          {quests.length === 0 ? (
            <EmptyState
              kind="no-messages"
              size={90}
              headingLevel={3}
              title={t('market.quests.empty')}
              description={null}
            />
          ) : (
            <StaffTable
              labelledBy="staff-market-quests"
              columns={[
                { label: t('market.quests.quest') },
                { label: t('market.quests.goal') },
                { label: t('market.quests.budget') },
                { label: t('market.state') },
                ...(canEdit ? [{ label: t('actions.edit'), hidden: true }] : []),
              ]}
            >
              {quests.map((quest) => (
                <QuestRow
                  key={quest.id}
                  quest={quest}
                  onDo={canEdit ? (kind) => setDoing({ kind, quest }) : undefined}
                />
              ))}
            </StaffTable>
          )}
          {doing?.kind === 'edit' && <QuestEditor quest={doing.quest} onClose={close} />}
          {doing?.kind === 'verify' && <QuestVerifyDialog quest={doing.quest} onClose={close} />}
        </StaffBlock>
      )}
    </StaffData>
  )
}

const QuestRow = recordRow(function QuestRow({
  quest,
  onDo,
}: {
  quest: StaffQuest
  /**
   * Left out when the viewer may not edit. The row then omits its last cell, just as the table
   * omits the matching column.
   */
  onDo?: (kind: Doing['kind']) => void
}) {
  const { t, lang } = useStaffI18n()
  const nameIn = useNameIn()
  const { source, sponsorName, goalType, goalValue, rewardZel, spentZel, budgetZel, claims } = quest
  const number = (value: number) => formatStaffNumber(value, lang)
  // The verify button is offered only for goals of type MANUAL_VERIFY, while every quest can be
  // edited.
  return (
    <tr>
      <td>
        <Thing
          name={nameIn(quest.title)}
          sub={
            source === 'SPONSOR'
              ? t('market.quests.sponsoredBy', { name: sponsorName })
              : t('market.quests.sources.PLATFORM')
          }
        />
      </td>
      <td>
        {t('market.quests.goalValue', {
          goal: t(`market.quests.goals.${goalType}`),
          value: goalValue,
          reward: rewardZel,
        })}
      </td>
      <td>
        {t('market.quests.budgetValue', {
          spent: number(spentZel),
          budget: number(budgetZel),
          claims: number(claims),
        })}
      </td>
      <td>
        <QuestState quest={quest} />
      </td>
      {onDo && (
        <td>
          <span className="staff-cell">
            {goalType === 'MANUAL_VERIFY' && (
              <Button size="sm" variant="secondary" onClick={() => onDo('verify')}>
                {t('market.quests.verify')}
              </Button>
            )}
            <Button size="sm" variant="ghost" onClick={() => onDo('edit')}>
              {t('actions.edit')}
            </Button>
          </span>
        </td>
      )}
    </tr>
  )
}, 'tr')

/**
 * The first matching check wins, so the order sets the priority. A quest that is switched off,
 * closed and past its end shows as off, and one that is enabled but closed shows as closed even if
 * its end is still ahead.
 */
function QuestState({ quest: { enabled, closedAt, endsAt } }: { quest: StaffQuest }) {
  const { t } = useStaffI18n()
  if (!enabled) return <Badge tone="outline">{t('market.quests.off')}</Badge>
  if (closedAt) return <Badge>{t('market.quests.closed')}</Badge>
  // The end itself already counts as ended: with an end at 12:00, the badge changes for a render
  // at 12:00:00 exactly. The clock is read during rendering, and nothing here triggers a render at
  // that moment.
  if (Date.parse(endsAt) <= Date.now()) return <Badge tone="outline">{t('market.quests.ended')}</Badge>
  return <Badge tone="success">{t('market.quests.running')}</Badge>
}
