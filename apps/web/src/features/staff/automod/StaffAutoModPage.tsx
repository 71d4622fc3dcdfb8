/*
 * Loads the setting together with the numbers of blocked messages, and shows them as tiles above
 * the editor.
 */
import { formatStaffNumber, StaffData, StaffSectionHeader, StaffTile, useStaffI18n } from '../kit'
import { useStaffAutoMod } from './api'
import { GlobalAutoModEditor } from './GlobalAutoModEditor'

/** The platform's own block list, which applies in every community before its own rules. */
export function StaffAutoModPage() {
  const { t, lang } = useStaffI18n()
  const query = useStaffAutoMod()
  // The state tile reads the stored setting, not the editor's draft: flipping the switch in the
  // editor leaves the tile as it is until the query delivers a new value.
  return (
    <>
      <StaffSectionHeader title={t('sections.automod')} description={t('automod.lead')} />
      <StaffData query={query} rows={5}>
        {({ setting, blocked }) => (
          <>
            <div className="staff-tiles">
              <StaffTile
                label={t('automod.state')}
                value={t(setting.value.enabled ? 'common.on' : 'common.off')}
                testId="automod-state"
              />
              <StaffTile label={t('automod.blockedToday')} value={formatStaffNumber(blocked.today, lang)} />
              <StaffTile label={t('automod.blockedYesterday')} value={formatStaffNumber(blocked.yesterday, lang)} />
            </div>
            <GlobalAutoModEditor setting={setting} />
          </>
        )}
      </StaffData>
    </>
  )
}
