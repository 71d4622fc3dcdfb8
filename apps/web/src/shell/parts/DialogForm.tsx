import { type ComponentProps, type FormEvent, useLayoutEffect, useRef } from 'react'
import './dialogForms.css'

interface DialogFormProps extends Omit<ComponentProps<'form'>, 'onSubmit' | 'inert' | 'noValidate'> {
  /** Locks the fields: what is typed while the form is being sent would be lost with the dialog. */
  isSending: boolean
  onSubmit: () => void
}

/**
 * The form of a dialog. Its fields report their errors themselves: the browser's own checks would use the browser's
 * language, and refuse numbers that are only unusual.
 */
export function DialogForm({ isSending, onSubmit, className = 'dialog-form', ...form }: DialogFormProps) {
  const element = useRef<HTMLFormElement>(null)

  // Locked fields lose the focus. After a failure it goes back to where it was.
  useLayoutEffect(() => {
    if (!isSending) return
    const focused = document.activeElement
    return () => {
      if (document.activeElement === document.body && focused instanceof HTMLElement && element.current) focused.focus()
    }
  }, [isSending])

  function submit(event: FormEvent) {
    event.preventDefault()
    // The dialog may be inside another one's form.
    event.stopPropagation()
    if (!isSending) onSubmit()
  }
  return <form ref={element} {...form} className={className} noValidate inert={isSending} onSubmit={submit} />
}
