import { type ComponentProps, type FormEvent, useLayoutEffect, useRef } from 'react'
import './dialogForms.css'

interface DialogFormProps extends Omit<ComponentProps<'form'>, 'onSubmit' | 'inert' | 'noValidate'> {
  /** Closes the fields: what was typed while they are on their way would be lost with the dialog. */
  isSending: boolean
  onSubmit: () => void
}

/**
 * The form of a dialog. The fields say themselves what is wrong with them; the browser would speak its own language, and
 * refuse numbers that are only unusual.
 */
export function DialogForm({ isSending, onSubmit, className = 'dialog-form', ...form }: DialogFormProps) {
  const element = useRef<HTMLFormElement>(null)

  // Closed fields lose the focus. Whoever has to try again goes on where they were.
  useLayoutEffect(() => {
    if (!isSending) return
    const focused = document.activeElement
    return () => {
      if (document.activeElement === document.body && focused instanceof HTMLElement && element.current) focused.focus()
    }
  }, [isSending])

  function submit(event: FormEvent) {
    event.preventDefault()
    // The dialog may stand inside another one's form.
    event.stopPropagation()
    if (!isSending) onSubmit()
  }
  return <form ref={element} {...form} className={className} noValidate inert={isSending} onSubmit={submit} />
}
