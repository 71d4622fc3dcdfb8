import type { StaffQuest } from '@kelva/contract/staff/market'
import { Input, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { ReasonConfirmDialog, useStaffI18n, useSudo } from '../../kit'
import { staffMarketKeys, verifyQuest } from '../api'

const USERNAME_MIN = 2
/** With the sign that people put before names. */
const USERNAME_MAX = 33

/** For quests whose goal only people can see reached. */
export function QuestVerifyDialog({ quest, onClose }: { quest: StaffQuest; onClose: () => void }) {
  const { t } = useStaffI18n()
  const { toast } = useToast()
  const { run } = useSudo()
  const queryClient = useQueryClient()
  const [typed, setTyped] = useState('')

  async function confirm(reason: string) {
    await run(() => verifyQuest(quest.id, typed.trim().replace(/^@/, ''), reason))
    toast({ tone: 'success', title: t('market.quests.verified') })
    void queryClient.invalidateQueries({ queryKey: staffMarketKeys.quests })
  }
  return (
    <ReasonConfirmDialog
      title={t('market.quests.verifyTitle', { name: quest.title.tr })}
      description={t('market.quests.verifyLead')}
      confirmLabel={t('market.quests.verify')}
      canConfirm={typed.trim().length >= USERNAME_MIN}
      onConfirm={confirm}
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
