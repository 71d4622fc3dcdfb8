/*
 * Lets staff switch an account's grantable badges and saves the resulting list with a reason. The
 * state holds only the switches touched in this dialog, and one function lays them over an
 * account's flags. It runs over the shown account to draw the switches, and over a newly read
 * account to build the request.
 */
import { hasUserFlag } from '@kelva/contract/permissions'
import type { User } from '@kelva/contract/records'
import { GRANTABLE_BADGES, type GrantableBadge } from '@kelva/contract/staff/choices'
import { Switch } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { readNewest } from '../../../core/server/cachedData'
import { SettingRow } from '../../../shell/settingsKit'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { setBadges, staffUserQuery, touchedByUser } from './api'
import type { UserDialogProps } from './StaffUserActionDialog'

export function BadgesDialog({ detail: { user }, onClose }: UserDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const cache = useQueryClient()
  // The switched badges are applied to the newest ones, which a colleague may change too.
  const [switched, setSwitched] = useState<{ badge: GrantableBadge; isOn: boolean }[]>([])
  // A badge counts as switched even when it is back at its first position, so the choice made here
  // outweighs the flags.
  const isSwitched = (badge: GrantableBadge) => switched.some((one) => one.badge === badge)
  // Untouched badges come first, in the order of GRANTABLE_BADGES, then those switched on, in the
  // order of switching. A badge switched off is in neither part, which is how it gets removed.
  const badgesOver = ({ flags }: Pick<User, 'flags'>) => [
    ...GRANTABLE_BADGES.filter((badge) => hasUserFlag(flags, badge) && !isSwitched(badge)),
    ...switched.filter(({ isOn }) => isOn).map(({ badge }) => badge),
  ]
  const badges = badgesOver(user)

  async function save(reason: string) {
    // This read has to come before the list is built: setBadges sends the whole list, so one made
    // from the shown account would leave out a badge granted since.
    const newest = await readNewest(cache, staffUserQuery(user.id))
    return setBadges(user.id, badgesOver(newest.user), reason)
  }
  return (
    <ReasonConfirmDialog
      title={t('users.badgesTitle', { name: user.displayName })}
      confirmLabel={t('actions.save')}
      onConfirm={(reason) => write(() => save(reason), { refresh: touchedByUser(user.id) })}
      onClose={onClose}
    >
      <div>
        {GRANTABLE_BADGES.map((badge) => (
          <SettingRow
            key={badge}
            label={t(`badges.${badge}`)}
            description={t(`badges.${badge}_help`)}
            control={
              <Switch
                label={t(`badges.${badge}`)}
                checked={badges.includes(badge)}
                onCheckedChange={(isOn) =>
                  setSwitched([...switched.filter((one) => one.badge !== badge), { badge, isOn }])
                }
              />
            }
          />
        ))}
      </div>
    </ReasonConfirmDialog>
  )
}
