/*
 * Collects a user name and a reason, then sends both with the quest's id to be recorded as a
 * verified completion. The name is kept in local state, while the confirm dialog hands over the
 * reason when staff confirm. The write also names the quest list as the data to refresh.
 */
import type { StaffQuest } from '@kelva/contract/staff/market'
import { Input } from '@kelva/ui'
import { useState } from 'react'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../../kit'
import { staffMarketKeys, verifyQuest } from '../api'

const USERNAME_MIN = 2
/** Includes the sign that people put before user names. */
const USERNAME_MAX = 33

/** For quests whose completion must be checked by a person. */
export function QuestVerifyDialog({ quest, onClose }: { quest: StaffQuest; onClose: () => void }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const [typed, setTyped] = useState('')
  const verify = (reason: string) => verifyQuest(quest.id, typed.trim().replace(/^@/, ''), reason)
  return (
    <ReasonConfirmDialog
      title={t('market.quests.verifyTitle', { name: quest.title.tr })}
      description={t('market.quests.verifyLead')}
      confirmLabel={t('market.quests.verify')}
      canConfirm={typed.trim().length >= USERNAME_MIN}
      onConfirm={(reason) =>
        write(() => verify(reason), { done: t('market.quests.verified'), refresh: [staffMarketKeys.quests] })
      }
      onClose={onClose}
    >
      <Input
        label={t('market.quests.fields.username')}
        value={typed}
        maxLength={USERNAME_MAX}
        autoComplete="off"
        autoCapitalize="none"
        spellCheck={false}
        onChange={({ target }) => setTyped(target.value)}
      />
    </ReasonConfirmDialog>
  )
}
