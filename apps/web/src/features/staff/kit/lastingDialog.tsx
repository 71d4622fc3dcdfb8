import { createContext, type ReactElement, type ReactNode, useContext, useState } from 'react'

type Show = (dialog: ReactElement | null) => void

const DialogContext = createContext<Show>(() => {
  throw new Error('useLastingDialog outside LastingDialogs')
})

/** Contains the dialogs of a page that must outlive the element that opened them. */
export function LastingDialogs({ children }: { children: ReactNode }) {
  const [dialog, setDialog] = useState<ReactElement | null>(null)
  return (
    <DialogContext value={setDialog}>
      {children}
      {dialog}
    </DialogContext>
  )
}

/**
 * Opens a dialog that stays until it is closed or the page is left. For rows and cards that disappear when a colleague
 * was faster: the dialog must not disappear while somebody is writing a reason; the answer will explain it.
 */
export function useLastingDialog(): (draw: (close: () => void) => ReactElement) => void {
  const show = useContext(DialogContext)
  return (draw) => show(draw(() => show(null)))
}
