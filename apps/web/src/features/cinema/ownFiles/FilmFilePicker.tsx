/*
 * Lets a viewer choose a film file for one salon and tells how its check went. The chosen file
 * goes to pickFile in the local file store under the salon's id. The state that useFilmFile gives
 * for that id drives the rest: the look and wording of the button, its loading mark and the status
 * line.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { ReactNode } from 'react'
import { isDesktopApp } from '../../../core/host/config'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { videoFileAccept } from '../files/filmFile'
import { type LocalFileState, useLocalFileStore } from '../files/localFileStore'
import { FileButton } from './FileButton'
import { useFilmFile } from './filmFiles'
import '../panels.css'
import './ownFiles.css'

interface FilmFilePickerProps {
  salonId: Snowflake
  /** Shown beside the button. */
  trailing?: ReactNode
}

/** Asks for the viewer's own copy of the film and shows the result of its check. */
export function FilmFilePicker({ salonId, trailing }: FilmFilePickerProps) {
  const { t } = useI18nNamespace('cinema')
  const file = useFilmFile(salonId)
  const pickFile = useLocalFileStore((state) => state.pickFile)
  // Only a ready file makes the picker step back, with a quieter button that offers a change; in
  // the other states, an error included, it still asks for a file.
  const isReady = file.kind === 'ready'
  return (
    <div className={isReady ? 'cin-file is-quiet' : 'cin-file'}>
      <FileButton
        inputLabel={t('file.pick')}
        accept={videoFileAccept}
        onChoose={(chosen) => void pickFile(salonId, chosen)}
        variant={isReady ? 'ghost' : 'secondary'}
        loading={file.kind === 'checking'}
      >
        {t(isReady ? 'file.change' : 'file.pick')}
      </FileButton>
      {trailing}
      <p role="status" className={trailing ? 'cin-note cin-file-below' : 'cin-note'}>
        <FileStatus file={file} />
      </p>
    </div>
  )
}

/**
 * The order matters: error is read only once 'none', 'checking' and 'ready' are ruled out. An
 * unreadable file has its own text; the remaining errors share one, which differs between the
 * desktop app and elsewhere.
 */
function FileStatus({ file }: { file: LocalFileState }) {
  const { t } = useI18nNamespace('cinema')
  if (file.kind === 'none') return t('file.private')
  if (file.kind === 'checking') return t('file.checking')
  if (file.kind === 'ready') {
    return t('file.picked', { name: file.name, duration: formatPlaybackTime(file.durationMs) })
  }
  if (file.error === 'unreadable') return t('file.unreadable')
  return t(isDesktopApp ? 'file.unsupportedDesktop' : 'file.unsupported')
}
