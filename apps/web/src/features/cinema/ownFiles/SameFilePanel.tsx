import type { Snowflake } from '@kelva/contract/records'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useSalonStore } from '../salonStore'
import { FilmFilePicker } from './FilmFilePicker'
import { NoCopyButton } from './NoCopyButton'
import '../panels.css'
import './ownFiles.css'

/** For everybody except the owner: which film to pick, and a button for people who have no copy of it. */
export function SameFilePanel({ salonId }: { salonId: Snowflake }) {
  const { t } = useI18nNamespace('cinema')
  const salon = useSalonStore((state) => state.salon)
  if (!salon) return null
  const { ownerFingerprint, title } = salon
  const name = salon.owner.displayName
  const film = ownerFingerprint && { name, title, duration: formatPlaybackTime(ownerFingerprint.durationMs) }
  return (
    <div role="group" aria-label={t('same.label')} className="cin-same">
      <p role="status" className="cin-same-what">
        {film ? t(title ? 'same.pickedTitled' : 'same.picked', film) : t('same.notYet', { name })}
      </p>
      <p className="cin-note">{film ? t('same.need') : t('same.notYetNeed', { name })}</p>
      <FilmFilePicker salonId={salonId} trailing={<NoCopyButton salonId={salonId} />} />
    </div>
  )
}
