import { type ToastOptions, useToast } from '@kelva/ui'
import { useEffect } from 'react'

/** Reports the results of menu actions, whose menu has closed by then, also right after the start of a page. */
export function MenuToasts() {
  const { toast } = useToast()
  useEffect(() => {
    const show = (event: Event) => {
      const { tone, title } = (event as CustomEvent<Pick<ToastOptions, 'tone' | 'title'>>).detail
      // One message at a time: a newer one replaces it.
      toast({ id: 'notif-menu', tone, title })
    }
    window.addEventListener('kelva:notif-toast', show)
    return () => window.removeEventListener('kelva:notif-toast', show)
  }, [toast])
  return null
}
