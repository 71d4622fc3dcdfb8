/*
 * Draws the title bar: logo, back and forward, search, an update mark and the window buttons. It
 * keeps no state and does not talk to the host, so the caller passes in what to show and handles
 * each click through the callbacks. The labels come from the texts of the UI kit. The shortcuts
 * named on the buttons are only announced and displayed, so the keys themselves have to be handled
 * elsewhere.
 */
import { Icon, IconButton, joinClassNames, Keycap, Logo, useUiText } from '@kelva/ui'
import { PRIMARY_KEY, spokenShortcut } from '@kelva/ui/primaryKey'
import './titleBar.css'

export interface TitleBarProps {
  /** An update is ready to install. */
  update?: boolean
  /**
   * Without this handler the update mark is a plain status text instead of a button.
   */
  onUpdate?: () => void
  /**
   * True when left out, unlike canGoForward. A caller that knows its history has to pass false at
   * the start of it.
   */
  canGoBack?: boolean
  canGoForward?: boolean
  onBack?: () => void
  onForward?: () => void
  onSearch?: () => void
  onMinimize?: () => void
  onMaximize?: () => void
  onClose?: () => void
  /**
   * Only swaps the middle glyph between maximize and restore. Both call onMaximize, so that
   * handler has to work in either direction.
   */
  maximized?: boolean
  /**
   * On 'mac' the three window buttons are left out and the bar gets a class of its own. 'linux' is
   * drawn like 'windows', which is the default.
   */
  platform?: 'windows' | 'mac' | 'linux'
  className?: string
}

/** Drawn on whole pixels in the manner of the system's own buttons, which the icons of the kit are too soft for. */
const WINDOW_GLYPHS = {
  minimize: 'M0 5.5h10',
  maximize: 'M.5 .5h9v9h-9z',
  restore: 'M.5 2.5h7v7h-7zM2.5 2.5v-2h7v7h-2',
  close: 'M.5 .5l9 9M9.5 .5l-9 9',
}

/** The frame of a window that has none from the system. Dragging it moves the window. */
export function TitleBar({
  update = false,
  onUpdate,
  canGoBack = true,
  canGoForward = false,
  onBack,
  onForward,
  onSearch,
  onMinimize,
  onMaximize,
  onClose,
  maximized = false,
  platform = 'windows',
  className,
}: TitleBarProps) {
  const text = useUiText()
  const isMac = platform === 'mac'
  const updateMark = (
    <>
      <Icon name="download" size={14} />
      {text('nav.titlebar.update')}
    </>
  )

  return (
    <header className={joinClassNames('qv-titlebar', isMac && 'qv-titlebar--mac', className)}>
      <Logo height={20} decorative className="qv-titlebar-logo" />
      <IconButton
        icon="back"
        size="sm"
        iconSize={16}
        label={text('nav.titlebar.back')}
        aria-keyshortcuts="Alt+ArrowLeft"
        disabled={!canGoBack}
        onClick={onBack}
      />
      <IconButton
        icon="forward"
        size="sm"
        iconSize={16}
        label={text('nav.titlebar.forward')}
        aria-keyshortcuts="Alt+ArrowRight"
        disabled={!canGoForward}
        onClick={onForward}
      />
      <button type="button" className="qv-titlebar-search" aria-keyshortcuts={spokenShortcut('K')} onClick={onSearch}>
        <Icon name="search" size={14} />
        <span>{text('nav.titlebar.search')}</span>
        <Keycap keys={[PRIMARY_KEY, 'K']} />
      </button>
      <div className="qv-winctl">
        {update &&
          (onUpdate ? (
            <button type="button" className="qv-titlebar-update" onClick={onUpdate}>
              {updateMark}
            </button>
          ) : (
            <span role="status" className="qv-titlebar-update">
              {updateMark}
            </span>
          ))}
        {!isMac && (
          <>
            <WindowButton glyph="minimize" onClick={onMinimize} />
            <WindowButton glyph={maximized ? 'restore' : 'maximize'} onClick={onMaximize} />
            <WindowButton glyph="close" onClick={onClose} />
          </>
        )}
      </div>
    </header>
  )
}

/**
 * The glyph name selects both the path and the text key. The view box and the size are both 10, so
 * one path unit is one CSS pixel, and a line at 5.5 with the default stroke of 1 fills exactly the
 * row from 5 to 6.
 */
function WindowButton({ glyph, onClick }: { glyph: keyof typeof WINDOW_GLYPHS; onClick?: () => void }) {
  const label = useUiText()(`nav.titlebar.${glyph}`)
  return (
    <button
      type="button"
      className={joinClassNames('qv-winbtn', glyph === 'close' && 'is-close')}
      aria-label={label}
      title={label}
      onClick={onClick}
    >
      <svg viewBox="0 0 10 10" width={10} height={10} fill="none" stroke="currentColor" aria-hidden="true">
        <path d={WINDOW_GLYPHS[glyph]} />
      </svg>
    </button>
  )
}
