/*
 * Shows a community's standing for the public directory: a switch to list it, and the requirements
 * with their progress. One query supplies both blocks, and the button under the list fetches it
 * again. The switch changes the listing through `useListing`, while each requirement row works out
 * its own status text and, where there is one, a link to the settings section that can fix it.
 */
import { Badge, Banner, Button, Icon } from '@kelva/ui'
import { Link } from 'react-router'
import { useDiscoveryRequirements } from '../../../core/communities/discovery'
import { CONTACT_EMAIL } from '../../../core/host/config'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { LoadedData, SettingsBlock, SettingsSectionLink, SwitchRow } from '../../../shell/settingsKit'
import type { SectionProps } from '../sections'
import { type DiscoveryRequirement, fixSectionOf, isKnownRequirement, requirementStatusText } from './requirements'
import { useListing } from './useListing'
import '../lists.css'
import './discovery.css'

/** Whether strangers find the community in the public directory, and what it needs for that. */
export function DiscoverySection({ communityId }: SectionProps) {
  // `blockedByStaff` adds a warning but does not reach the switch, which goes by `discoverable`
  // and `eligible` alone.
  const { t } = useI18nNamespace('discover')
  const query = useDiscoveryRequirements(communityId)
  return (
    <LoadedData query={query}>
      {({ discoverable, eligible, blockedByStaff, requirements }) => (
        <>
          <SettingsBlock id="discovery-listing" title={t('settings.title')} description={t('settings.help')}>
            {discoverable && <ListedBanner communityId={communityId} />}
            {blockedByStaff && (
              <Banner tone="warning" icon="warning">
                {t('settings.blockedByStaff', { email: CONTACT_EMAIL })}
              </Banner>
            )}
            <ListingSwitch communityId={communityId} isListed={discoverable} isEligible={eligible} />
          </SettingsBlock>
          <SettingsBlock
            id="discovery-requirements"
            title={t('settings.requirements')}
            description={t('settings.requirementsProgress', {
              met: requirements.filter(({ met }) => met).length,
              total: requirements.length,
            })}
          >
            <ul className="adm-rows">
              {requirements.map((requirement) => (
                <RequirementRow key={requirement.id} communityId={communityId} requirement={requirement} />
              ))}
            </ul>
            <Button
              size="sm"
              variant="ghost"
              icon="refresh"
              className="adm-recheck"
              loading={query.isFetching}
              onClick={() => void query.refetch()}
            >
              {t('settings.recheck')}
            </Button>
          </SettingsBlock>
        </>
      )}
    </LoadedData>
  )
}

/**
 * Confirms the listing and links to the community's public page.
 */
function ListedBanner({ communityId }: SectionProps) {
  const { t } = useI18nNamespace('discover')
  // Comes from the store, not from the query. While there is no slug the link is left out and the
  // banner stands without it.
  const slug = useGatewayStore((state) => state.communities[communityId]?.slug)
  return (
    <Banner
      tone="accent"
      icon="discover"
      action={
        slug && (
          <Link to={`/discover/c/${encodeURIComponent(slug)}`} className="qv-btn qv-btn--secondary qv-btn--sm">
            {t('settings.viewPage')}
          </Link>
        )
      }
    >
      {t('settings.isListed')}
    </Banner>
  )
}

interface ListingSwitchProps extends SectionProps {
  isListed: boolean
  isEligible: boolean
}

/**
 * The switch shows the listing as the query last reported it and keeps no state of its own, so it
 * moves when `isListed` does.
 */
function ListingSwitch({ communityId, isListed, isEligible }: ListingSwitchProps) {
  const { t } = useI18nNamespace('discover')
  // `isChanging` disables the switch during a change, so that a second click does not send
  // another.
  const { isChanging, change } = useListing(communityId)
  // A listed community may leave even if it no longer meets the requirements, but joining takes
  // eligibility. Listed and not eligible gives true; once it has left, both are false and the
  // switch is blocked, with a description that says so.
  const mayChange = isListed || isEligible
  return (
    <SwitchRow
      label={t('settings.toggle')}
      description={t(mayChange ? 'settings.toggleHelp' : 'settings.toggleBlocked')}
      checked={isListed}
      disabled={isChanging || !mayChange}
      onChange={change}
    />
  )
}

interface RequirementRowProps extends SectionProps {
  requirement: DiscoveryRequirement
}

/**
 * Copes with requirements that this client does not know: they get the label `other`, and the row
 * still shows whether they are met.
 */
function RequirementRow({ communityId, requirement }: RequirementRowProps) {
  const { t } = useI18nNamespace('discover')
  // `required` is absent for requirements without a number; the label's text is then given 0.
  const { id, met, required = 0 } = requirement
  // May be empty, in which case the row has no caption.
  const status = requirementStatusText(requirement, t)
  // A met requirement needs no link. An unmet one gets it only if `fixSectionOf` names a section
  // for its id.
  const fixSection = met ? undefined : fixSectionOf(id)
  return (
    <li className="adm-row">
      <Icon name={met ? 'check' : 'close'} size={18} className={met ? 'adm-met' : 'adm-unmet'} />
      <div className="adm-row-text">
        <span className="qv-t-label">{t(`settings.req.${isKnownRequirement(id) ? id : 'other'}`, { required })}</span>
        {status && <span className="qv-t-caption qv-c-3">{status}</span>}
      </div>
      <Badge tone={met ? 'success' : 'warning'}>{t(met ? 'settings.met' : 'settings.unmet')}</Badge>
      {fixSection && (
        <SettingsSectionLink communityId={communityId} section={fixSection} className="qv-btn qv-btn--ghost qv-btn--sm">
          {t('settings.fix')}
        </SettingsSectionLink>
      )}
    </li>
  )
}
