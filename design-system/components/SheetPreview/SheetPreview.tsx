/*
 * Draws a sheet's grab handle, head, body and foot as ordinary page content, with the style sheet
 * of the real one. It keeps no state and passes no click handlers to its back and close buttons;
 * they are there for their look.
 */
import type { ReactNode } from 'react'
import { useUiText } from '../../locale'
import { IconButton } from '../IconButton/IconButton'
import '../Sheet/Sheet.css'

export interface SheetPreviewProps {
  title: string
  children?: ReactNode
  /**
   * Without a footer its wrapper is left out as well, whereas the body wrapper is drawn even when
   * it is empty.
   */
  footer?: ReactNode
  back?: boolean
}

/** The look of an open bottom sheet, drawn in the page and without behaviour. */
export function SheetPreview({ title, children, footer, back = false }: SheetPreviewProps) {
  const text = useUiText()
  return (
    <section className="qv-sheet qv-sheet--bottom qv-sheet--auto qv-sheet--preview" aria-label={title}>
      <div className="qv-sheet-grab" aria-hidden="true">
        <span className="qv-sheet-handle" />
      </div>
      <div className="qv-sheet-head">
        {back && <IconButton icon="back" label={text('sheet.back')} className="qv-sheet-back" />}
        <h3 className="qv-sheet-title">{title}</h3>
        <IconButton icon="close" label={text('common.close')} className="qv-sheet-x" />
      </div>
      <div className="qv-sheet-body">{children}</div>
      {footer && <div className="qv-sheet-foot">{footer}</div>}
    </section>
  )
}
