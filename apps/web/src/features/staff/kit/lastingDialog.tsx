import { createContext, type ReactElement, type ReactNode, useContext, useState } from 'react'

type Show = (dialog: ReactElement | null) => void

const DialogContext = createContext<Show>(() => {
  throw new Error('useLastingDialog outside LastingDialogs')
})

/** Holds the dialogs of a page that must outlive what opened them. */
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
 * Opens a dialog that stays until it is closed or the page is left. For rows and cards that are gone as soon as a colleague
 * was faster: whoever is writing a reason there learns it from the answer, and not by a dialog that vanishes.
 */
export function useLastingDialog(): (draw: (close: () => void) => ReactElement) => void {
  const show = useContext(DialogContext)
  return (draw) => show(draw(() => show(null)))
}
