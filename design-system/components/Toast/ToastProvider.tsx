import { createContext, type ReactNode, useContext, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { keepToastsOffField } from '../../overlays/toastFloor'
import { Button } from '../Button/Button'
import { Toast, type ToastProps } from './Toast'

export interface ToastOptions extends Pick<ToastProps, 'tone' | 'icon' | 'title' | 'sub'> {
  /** A toast with the id of an earlier one replaces it. */
  id?: string
  action?: { label: ReactNode; onClick: () => void }
  /** Lifetime in ms; 0 keeps the toast until it is closed, which is the default for errors. */
  duration?: number
}

interface QueuedToast extends ToastOptions {
  key: string
  /** In ms; 0 for one that stays until it is closed. */
  lifetime: number
}

export interface ToastApi {
  /** Raises a toast and returns its key. */
  toast(options: ToastOptions): string
  dismiss(key: string): void
}

const MAX_TOASTS = 3
const LIFETIME_MS = 4000

/**
 * Makes room for the newest toast. Those that disappear by themselves go first, and never push out one that still has
 * to be read: beside three of these, the newest is shown for its time as a fourth.
 */
function withRoom(toasts: readonly QueuedToast[]): readonly QueuedToast[] {
  const newest = toasts.at(-1)
  const lasting = toasts.filter(({ lifetime }) => lifetime === 0).slice(-MAX_TOASTS)
  const passing = toasts.filter(({ lifetime }) => lifetime > 0)
  const kept = new Set([
    newest,
    ...lasting,
    ...passing.slice(Math.max(0, passing.length + lasting.length - MAX_TOASTS)),
  ])
  return toasts.filter((toast) => kept.has(toast))
}

const ToastContext = createContext<ToastApi | null>(null)

/** Keeps the queue of toasts and shows them above everything else. */
export function ToastProvider({ children }: { children?: ReactNode }) {
  const [toasts, setToasts] = useState<readonly QueuedToast[]>([])
  const queue = useRef<readonly QueuedToast[]>([])
  const timers = useRef(new Map<string, ReturnType<typeof setTimeout>>())

  const api = useMemo<ToastApi>(() => {
    const show = (next: readonly QueuedToast[]) => {
      queue.current = next
      setToasts(next)
    }
    const stopTimer = (key: string) => {
      clearTimeout(timers.current.get(key))
      timers.current.delete(key)
    }
    const dismiss = (key: string) => {
      stopTimer(key)
      if (queue.current.some((entry) => entry.key === key)) {
        show(queue.current.filter((entry) => entry.key !== key))
      }
    }
    return {
      dismiss,
      toast(options) {
        const key = options.id ?? Math.random().toString(36).slice(2)
        const lifetime = Math.max(0, options.duration ?? (options.tone === 'error' ? 0 : LIFETIME_MS))
        show(withRoom([...queue.current.filter((entry) => entry.key !== key), { ...options, key, lifetime }]))
        stopTimer(key)
        if (lifetime > 0) timers.current.set(key, setTimeout(dismiss, lifetime, key))
        return key
      },
    }
  }, [])

  useEffect(() => {
    const running = timers.current
    return () => {
      for (const timer of running.values()) clearTimeout(timer)
      running.clear()
    }
  }, [])

  const stack = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each toast more or less changes what they cover
  useLayoutEffect(() => keepToastsOffField(stack.current!), [toasts])

  function runAction(entry: QueuedToast) {
    entry.action?.onClick()
    // The action may have raised a toast with the same id (a failed retry): that one is news and stays.
    if (queue.current.includes(entry)) api.dismiss(entry.key)
  }

  return (
    <ToastContext.Provider value={api}>
      {children}
      <div ref={stack} className="qv-toasts" aria-live="polite" aria-relevant="additions">
        {toasts.map((entry) => (
          <Toast
            key={entry.key}
            tone={entry.tone}
            icon={entry.icon}
            title={entry.title}
            sub={entry.sub}
            action={
              entry.action && (
                <Button size="sm" variant="secondary" onClick={() => runAction(entry)}>
                  {entry.action.label}
                </Button>
              )
            }
            onClose={() => api.dismiss(entry.key)}
          />
        ))}
      </div>
    </ToastContext.Provider>
  )
}

export function useToast(): ToastApi {
  const api = useContext(ToastContext)
  if (!api) throw new Error('useToast must be used inside <ToastProvider>')
  return api
}
