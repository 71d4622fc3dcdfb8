/*
 * Lets the user say what will be watched, in one of three forms: a title alone for a shared
 * screen, a link field for a video, or a title field for a file. Nothing is stored here: values
 * come from the choices, edits leave as partial changes, and the result of the link check is
 * passed in. The source comes from filmSource and not straight from the choices, so a community
 * salon shows the link field whatever was chosen before.
 */
import { CINEMA_LIMITS } from '@kelva/contract/cinema'
import { Icon, Input } from '@kelva/ui'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { ChoiceChips } from './ChoiceChips'
import { ChoiceGroup, Note } from './ChoiceGroup'
import { filmSource, isScreenShare, type SalonChoices } from './salonPlan'
import type { LinkCheck } from './useLinkCheck'

interface FilmChoiceProps {
  choices: SalonChoices
  check: LinkCheck
  onChange: (change: Partial<SalonChoices>) => void
}

/** Which film: a video by its link, or one that people have themselves and give a name. */
export function FilmChoice({ choices, check, onChange }: FilmChoiceProps) {
  const { t } = useI18nNamespace('cinema')
  const checkText = useCheckText(check)
  // A function that returns the element, not a component: a component defined during render would
  // be a new type each time, and the input would lose its focus while somebody types.
  const title = (help?: string) => (
    <Input
      icon="film"
      label={t('open.titleLabel')}
      placeholder={t('open.titlePlaceholder')}
      maxLength={CINEMA_LIMITS.titleMax}
      value={choices.title}
      onChange={(event) => onChange({ title: event.target.value })}
      help={help}
    />
  )
  if (isScreenShare(choices)) {
    return (
      <ChoiceGroup label={t('open.what')}>
        {title()}
        <p className="qv-t-caption cin-open-warning">
          <Icon name="warning" size={16} />
          {t('open.screenDrm')}
        </p>
      </ChoiceGroup>
    )
  }
  // For a community salon the file chip moves from the options to the refused place, so it stays
  // visible with its reason but cannot be chosen.
  const isShowing = choices.type === 'community'
  const video = { value: 'youtube', label: t('open.youtube'), icon: 'video' } as const
  const file = { value: 'local_file', label: t('open.file'), icon: 'file' } as const
  const source = filmSource(choices)
  return (
    <ChoiceGroup label={t('open.what')}>
      <ChoiceChips
        label={t('open.what')}
        options={isShowing ? [video] : [video, file]}
        value={source}
        onChange={(chosen) => onChange({ source: chosen })}
        refused={isShowing ? { ...file, reason: t('open.communityOnlyYoutube') } : undefined}
      />
      {source === 'youtube' ? (
        <Input
          icon="link"
          type="url"
          aria-label={t('open.linkLabel')}
          placeholder={t('open.linkPlaceholder')}
          value={choices.link}
          onChange={(event) => onChange({ link: event.target.value })}
          error={check.kind === 'error' && check.message}
          help={<span aria-live="polite">{checkText}</span>}
        />
      ) : (
        title(t('open.titleHelp'))
      )}
      <Note>{t('open.fileNote')}</Note>
    </ChoiceGroup>
  )
}

/**
 * Only a running or successful check gives a text here; an error gives an empty one, because its
 * message goes to the input's error prop. A duration that is absent or 0 takes the wording without
 * a duration.
 */
function useCheckText(check: LinkCheck): string {
  const { t } = useI18nNamespace('cinema')
  if (check.kind === 'checking') return t('open.checking')
  if (check.kind !== 'ok') return ''
  const { title, durationMs } = check.video
  return durationMs
    ? t('open.found', { title, duration: formatPlaybackTime(durationMs) })
    : t('open.foundNoDuration', { title })
}
