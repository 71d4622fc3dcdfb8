import { hasUserFlag } from '@kelva/contract/permissions'
import { GRANTABLE_BADGES, type GrantableBadge } from '@kelva/contract/staff/choices'
import { Switch } from '@kelva/ui'
import { useState } from 'react'
import { SettingRow } from '../../../shell/settingsKit'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { setBadges, touchedByUser } from './api'
import type { UserDialogProps } from './StaffUserActionDialog'

export function BadgesDialog({ detail: { user }, onClose }: UserDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  // What was switched here lies over the badges as they are, which a colleague may be changing too.
  const [switched, setSwitched] = useState<{ badge: GrantableBadge; isOn: boolean }[]>([])
  const withoutOne = (badge: GrantableBadge) => switched.filter((one) => one.badge !== badge)
  const badges = [
    ...GRANTABLE_BADGES.filter(
      (badge) => hasUserFlag(user.flags, badge) && !switched.some((one) => one.badge === badge),
    ),
    ...switched.filter(({ isOn }) => isOn).map(({ badge }) => badge),
  ]
  return (
    <ReasonConfirmDialog
      title={t('users.badgesTitle', { name: user.displayName })}
      confirmLabel={t('actions.save')}
      onConfirm={(reason) => write(() => setBadges(user.id, badges, reason), { refresh: touchedByUser(user.id) })}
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
                onCheckedChange={(isOn) => setSwitched([...withoutOne(badge), { badge, isOn }])}
              />
            }
          />
        ))}
      </div>
    </ReasonConfirmDialog>
  )
}
