import { NavRow } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { usePlatformConfig } from '../core/server/platformConfig'

/** The link to the arena, while the platform offers it. */
export function ArenaNavItem({ active }: { active: boolean }) {
  const { t } = useTranslation('shell')
  const isOffered = usePlatformConfig((config) => config.features.arena)
  return isOffered ? <NavRow icon="gamepad" label={t('nav.arena')} href="/arena" active={active} /> : null
}
