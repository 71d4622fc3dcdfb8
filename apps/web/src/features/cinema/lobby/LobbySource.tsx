/*
 * Shows the source of the salon and the controls that go with it. The source type picks one of
 * three panels, which share one line with an icon, a title, a note and room for a badge or button.
 * The video and file panels take the duration from the player, while the file panel also compares
 * this person's record with the others through the salon store. Choosing a file or subtitles is
 * left to the pickers under that line.
 */
import { countsAsReady, type Salon } from '@kelva/contract/cinema'
import { Badge, Button, Icon, type IconName } from '@kelva/ui'
import type { ReactNode } from 'react'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { FilmFilePicker } from '../ownFiles/FilmFilePicker'
import { useNeedsOwnFile } from '../ownFiles/filmFiles'
import { OwnerFilePanel } from '../ownFiles/OwnerFilePanel'
import { SameFilePanel } from '../ownFiles/SameFilePanel'
import { SubtitlePicker } from '../ownFiles/SubtitlePicker'
import type { SalonPlayer } from '../players/useSalonPlayer'
import { useSalonStore } from '../salonStore'
import { useSalonVoice } from '../useSalonVoice'
import { hasSameFile } from './readiness'
import '../panels.css'
import './lobby.css'

interface SourceProps {
  salon: Salon
  salonPlayer: SalonPlayer
}

/** What will be watched, and what this person has to do for it. */
export function LobbySource(props: SourceProps) {
  // Each source type has its own branch and there is no default, so a further type needs a case
  // here to get a panel.
  switch (props.salon.sourceType) {
    case 'screen':
      return <ScreenSource salon={props.salon} />
    case 'youtube':
      return <VideoSource {...props} />
    case 'local_file':
      return <FileSource {...props} />
  }
}

/** People in the voice room count as ready; the other ways into it are under the lobby. */
function ScreenSource({ salon }: { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  // The join button is offered only while this person is outside the voice room.
  const voice = useSalonVoice()
  return (
    <SourceLine
      icon="screen-share"
      title={t('screen.source', { name: salon.owner.displayName })}
      sub={salon.title || t('screen.sourceSub')}
    >
      {!voice.isIn && (
        <Button size="sm" icon="headphones" onClick={voice.join}>
          {t('screen.join')}
        </Button>
      )}
    </SourceLine>
  )
}

function VideoSource({ salon, salonPlayer: { durationMs, error } }: SourceProps) {
  const { t } = useI18nNamespace('cinema')
  // A missing duration and a duration of 0 both give the title without a time.
  const title = durationMs
    ? t('lobby.sourceYoutube', { duration: formatPlaybackTime(durationMs) })
    : t('lobby.sourceYoutubeNoDuration')
  // An error is tested first, so it wins even when a duration is already known. Without an error,
  // the known duration is what marks the video as loaded.
  return (
    <SourceLine icon="video" title={title} sub={salon.title}>
      {error ? (
        <Badge tone="danger">{t('lobby.sourceError')}</Badge>
      ) : durationMs ? (
        <Badge tone="success" icon="check">
          {t('lobby.sourceReady')}
        </Badge>
      ) : (
        <Badge tone="warning" icon="clock">
          {t('lobby.loading')}
        </Badge>
      )}
    </SourceLine>
  )
}

function FileSource({ salon, salonPlayer: { durationMs } }: SourceProps) {
  const { t } = useI18nNamespace('cinema')
  const members = useSalonStore((state) => state.members)
  const me = useSalonStore((state) => state.me)
  const needsFile = useNeedsOwnFile()
  // Stays undefined for the owner, and for somebody who is not in the list, so neither gets a
  // badge about a matching or different file.
  const mine = me.owner ? undefined : members.find(({ user }) => user.id === me.id)
  // Counts this person too when their own file differs.
  const differing = members.filter(({ readyState }) => readyState === 'mismatch').length
  // The first case must come first: with no files at all, the number of differing ones is also 0
  // and the text would claim that they are the same. A mismatch counts as ready, so a single
  // differing file leads to the second case with a count of 1.
  const files = !members.some(countsAsReady)
    ? t('lobby.filesNone')
    : differing > 0
      ? t('lobby.filesDiffer', { count: differing })
      : t('lobby.filesSame')
  const title = durationMs
    ? t('lobby.sourceFile', { duration: formatPlaybackTime(durationMs) })
    : t('lobby.sourceFileNoDuration')
  // The note leaves out an empty title together with its separator. The owner's panel is added to
  // the file picker or the same-file panel, not shown in place of it.
  return (
    <>
      <SourceLine icon="file" title={title} sub={[salon.title, files].filter(Boolean).join(' · ')}>
        {mine && hasSameFile(mine) ? (
          <Badge tone="success" icon="check">
            {t('lobby.matched')}
          </Badge>
        ) : (
          mine?.readyState === 'mismatch' && <Badge tone="danger">{t('lobby.mismatch')}</Badge>
        )}
      </SourceLine>
      {me.owner && <OwnerFilePanel />}
      {needsFile ? <SameFilePanel salonId={salon.id} /> : <FilmFilePicker salonId={salon.id} />}
      <SubtitlePicker salonId={salon.id} />
    </>
  )
}

interface SourceLineProps {
  icon: IconName
  title: string
  sub: string | null
  /**
   * Placed at the end of the line: a badge, a button or nothing.
   */
  children?: ReactNode
}

const SourceLine = ({ icon, title, sub, children }: SourceLineProps) => (
  <div className="cin-lobby-source">
    <Icon name={icon} size={20} />
    <div className="cin-lobby-who">
      <span className="qv-t-label">{title}</span>
      {sub && <span className="cin-note">{sub}</span>}
    </div>
    {children}
  </div>
)
