/*
 * Reads all platform settings with one query and hands each card its own entry of the answer
 * together with the edit right. The cards are drawn inside the function given to `StaffData`,
 * which receives the answer, so the stored values come down from here. Without `settings.manage`
 * the cards are still shown, but the lead text changes and their controls are disabled. Each card
 * keeps its own draft and save button, so saving one setting does not send the others.
 */
import type { SettingKey } from '@kelva/contract/staff/settings'
import { StaffData, StaffSectionHeader, useStaffI18n, useStaffPermission } from '../kit'
import { storedSetting, useStaffSettings } from './api'
import { CinemaLimitCard } from './cards/CinemaLimitCard'
import { DeviceVerificationCard } from './cards/DeviceVerificationCard'
import { DiscoveryThresholdsCard } from './cards/DiscoveryThresholdsCard'
import { FeatureSwitchesCard } from './cards/FeatureSwitchesCard'
import { FeedbackBubbleCard } from './cards/FeedbackBubbleCard'
import { LimitsCard } from './cards/LimitsCard'
import { MailSenderCard } from './cards/MailSenderCard'
import { MaintenanceBannerCard } from './cards/MaintenanceBannerCard'
import { RegistrationCard } from './cards/RegistrationCard'
import { SignupAgeCard } from './cards/SignupAgeCard'
import './settings.css'

/** The settings of the whole platform, each in its own card. */
export function PlatformSettingsPage() {
  const { t } = useStaffI18n()
  const query = useStaffSettings()
  const canEdit = useStaffPermission('settings.manage')
  return (
    <>
      <StaffSectionHeader
        title={t('sections.settings')}
        description={t(canEdit ? 'settings.lead' : 'settings.readOnly')}
      />
      <StaffData query={query} rows={6}>
        {(answer) => {
          // The type parameter carries the key through `storedSetting`, so each card gets a
          // setting typed for its own key instead of a union of all of them. The setting is
          // undefined when it was never saved.
          const card = <Key extends SettingKey>(key: Key) => ({ setting: storedSetting(answer, key), canEdit })
          return (
            <div className="staff-settings">
              <MaintenanceBannerCard {...card('maintenanceBanner')} />
              <RegistrationCard {...card('registration')} />
              <DiscoveryThresholdsCard {...card('discovery')} />
              <FeedbackBubbleCard {...card('feedback')} />
              <FeatureSwitchesCard {...card('features')} />
              <LimitsCard {...card('limits')} />
              <CinemaLimitCard {...card('cinema')} />
              <SignupAgeCard {...card('signupAge')} />
              <DeviceVerificationCard {...card('deviceVerification')} />
              <MailSenderCard {...card('mailSender')} />
            </div>
          )
        }}
      </StaffData>
    </>
  )
}
