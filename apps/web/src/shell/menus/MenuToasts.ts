import { type ToastOptions, useToast } from '@kelva/ui'
import { useEffect } from 'react'

/** Tells how menu actions ended after their menu had closed, also in the first moments of a page. */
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
