import type { UserSettings } from '@kelva/contract/userSettings'
import { Banner, Button, Segmented } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { useSaveSettings } from '../../../core/account/userSettings'
import { DebouncedSlider, SettingRow, SettingsBlock, SettingsLoader, SwitchRow } from '../../../shell/settingsKit'
import { AccentPicker } from './AccentPicker'
import { AppearancePreview } from './AppearancePreview'
import { shownTheme, ThemePicker } from './ThemePicker'
import { useLivePreview } from './useLivePreview'
import { ZoomRow } from './ZoomRow'
import './appearance.css'

const DEFAULT_SCALE = { fontScale: 15, zoom: 100 }

/** How the application looks to this user. */
export function AppearanceSection() {
  return (
    <SettingsLoader>
      {(settings) => (
        <>
          <ThemeBlock settings={settings} />
          <AccentBlock settings={settings} />
          <DensityBlock settings={settings} />
          <ScaleBlock settings={settings} />
          <SurfacesBlock settings={settings} />
        </>
      )}
    </SettingsLoader>
  )
}

interface BlockProps {
  settings: UserSettings
}

function ThemeBlock({ settings: { theme, highContrast, density } }: BlockProps) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  return (
    <SettingsBlock id="us-theme" title={t('appearance.themeTitle')} description={t('appearance.themeHelp')}>
      {highContrast && (
        <Banner
          tone="accent"
          icon="info"
          action={
            <Link to="/settings/accessibility" replace className="qv-link">
              {t('sections.accessibility')}
            </Link>
          }
        >
          {t('appearance.highContrastOn')}
        </Banner>
      )}
      <ThemePicker value={shownTheme(theme)} onChange={(choice) => void save({ theme: choice })} />
      <AppearancePreview isCompact={density === 'compact'} />
    </SettingsBlock>
  )
}

function AccentBlock({ settings: { accent, theme } }: BlockProps) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  return (
    <SettingsBlock id="us-accent" title={t('appearance.accentTitle')} description={t('appearance.accentHelp')}>
      <AccentPicker accent={accent} theme={shownTheme(theme)} onChange={(choice) => void save({ accent: choice })} />
    </SettingsBlock>
  )
}

function DensityBlock({ settings: { density, appearance } }: BlockProps) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  return (
    <SettingsBlock id="us-density" title={t('appearance.densityTitle')} description={t('appearance.densityHelp')}>
      <div>
        <Segmented
          label={t('appearance.densityTitle')}
          value={density}
          options={(['cozy', 'compact'] as const).map((value) => ({ value, label: t(`appearance.density.${value}`) }))}
          onValueChange={(choice) => void save({ density: choice })}
        />
      </div>
      {density === 'compact' && (
        <SwitchRow
          label={t('appearance.compactAvatars')}
          description={t('appearance.compactAvatarsHelp')}
          checked={appearance.showAvatarsInCompact}
          onChange={(showAvatarsInCompact) => void save({ appearance: { showAvatarsInCompact } })}
        />
      )}
    </SettingsBlock>
  )
}

function ScaleBlock({ settings }: BlockProps) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  const { preview, forget } = useLivePreview(settings)
  /** Counts the resets to the defaults; values that the sliders had still to save are dropped then. */
  const [resets, setResets] = useState(0)
  const { fontScale, zoom } = settings
  return (
    <SettingsBlock id="us-scale" title={t('appearance.scaleTitle')}>
      <SettingRow
        label={t('appearance.fontSize')}
        description={t('appearance.fontSizeHelp')}
        control={
          <DebouncedSlider
            label={t('appearance.fontSize')}
            value={fontScale}
            min={12}
            max={20}
            revision={resets}
            format={(value) => `${value} px`}
            onPreview={(value) => preview({ fontScale: value })}
            onCommit={(value) => void save({ fontScale: value })}
          />
        }
      />
      <ZoomRow zoom={zoom} revision={resets} onPreview={preview} onCommit={(value) => void save({ zoom: value })} />
      {(fontScale !== DEFAULT_SCALE.fontScale || zoom !== DEFAULT_SCALE.zoom) && (
        <div>
          <Button
            variant="ghost"
            size="sm"
            icon="refresh"
            onClick={() => {
              setResets(resets + 1)
              forget()
              void save(DEFAULT_SCALE)
            }}
          >
            {t('appearance.resetScale')}
          </Button>
        </div>
      )}
    </SettingsBlock>
  )
}

function SurfacesBlock({ settings: { appearance } }: BlockProps) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  return (
    <SettingsBlock id="us-sidebar" title={t('appearance.sidebarTitle')}>
      <SwitchRow
        label={t('appearance.sidebarCompact')}
        description={t('appearance.sidebarCompactHelp')}
        checked={appearance.sidebarDensity === 'compact'}
        onChange={(isCompact) => void save({ appearance: { sidebarDensity: isCompact ? 'compact' : 'cozy' } })}
      />
      <SwitchRow
        label={t('appearance.reducedTransparency')}
        description={t('appearance.reducedTransparencyHelp')}
        checked={appearance.reducedTransparency}
        onChange={(reducedTransparency) => void save({ appearance: { reducedTransparency } })}
      />
    </SettingsBlock>
  )
}
