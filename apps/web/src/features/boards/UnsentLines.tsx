import { IconButton, joinClassNames } from '@kelva/ui'
import { useI18nNamespace } from '../../core/texts/i18n'
import { sendAgain, swapLine, useUnsentLines } from './unsentLines'
import './unsentLines.css'

interface UnsentLinesProps {
  place: string
  /** The text of the field in which the lines were written. */
  text: string
  setText: (text: string) => void
}

/** The lines that the server does not have yet, above the field in which they were written. */
export function UnsentLines({ place, text, setText }: UnsentLinesProps) {
  const { t } = useI18nNamespace('boards')
  const lines = useUnsentLines(place)
  if (lines.length === 0) return null
  return (
    <ul className="board-unsent">
      {lines.map((line) => (
        <li key={line.id} className={joinClassNames(line.isRefused && 'is-refused')} aria-busy={!line.isRefused}>
          <span>{line.text}</span>
          {line.isRefused && (
            <>
              <IconButton
                icon="refresh"
                size="sm"
                label={t('common:actions.retry')}
                onClick={() => sendAgain(place, line)}
              />
              <IconButton
                icon="edit"
                size="sm"
                label={t('edit')}
                onClick={() => {
                  swapLine(place, line, text)
                  setText(line.text)
                }}
              />
            </>
          )}
        </li>
      ))}
    </ul>
  )
}
