/*
 * Clones a single child element with extra properties, so that wrappers can be stacked around it
 * without adding a DOM node. `mergeProps` settles what happens when both sides set the same
 * property, and `attach` lets both refs follow the same node. When wrappers are nested, each
 * treats the next one as its child, so handlers run from the innermost outwards.
 */
import {
  Children,
  type CSSProperties,
  cloneElement,
  type HTMLAttributes,
  type ReactElement,
  type ReactNode,
  type Ref,
  useCallback,
} from 'react'
import { joinClassNames } from '../../joinClassNames'

type Props = Record<string, unknown>
type Handler = (...args: unknown[]) => void

/** What a wrapper may hand to the element it wraps. */
export interface TriggerProps extends Omit<HTMLAttributes<HTMLElement>, 'content' | 'children'> {
  ref?: Ref<HTMLElement>
  type?: 'button'
  [data: `data-${string}`]: string | undefined
}

const isHandler = (name: string) => /^on[A-Z]/.test(name)

/**
 * Where both sides set a plain attribute such as `id`, the wrapper wins. Within `style` the child
 * wins property by property, and class names are joined. Descriptions are listed with the child's
 * first: "a" and "b" give "a b".
 */
function mergeProps(outer: Props, own: Props): Props {
  const merged: Props = { ...own }
  for (const [name, value] of Object.entries(outer)) {
    const ownValue = own[name]
    // An undefined value must not erase what the child has set.
    if (value === undefined) continue
    if (ownValue == null) merged[name] = value
    else if (isHandler(name)) {
      // The child's handler comes first so that the wrapper's can look at `defaultPrevented`.
      merged[name] = (...args: unknown[]) => {
        ;(ownValue as Handler)(...args)
        ;(value as Handler)(...args)
      }
    } else if (name === 'className') merged[name] = joinClassNames(ownValue, value)
    else if (name === 'style') merged[name] = { ...(value as CSSProperties), ...(ownValue as CSSProperties) }
    else if (name === 'aria-describedby') merged[name] = `${ownValue} ${value}`
    else merged[name] = value
  }
  return merged
}

/**
 * Sets either kind of ref and returns the function that undoes it. A callback ref that returns its
 * own cleanup gets that called; otherwise it is called with null.
 */
function attach<T>(ref: Ref<T> | undefined, node: T): () => void {
  if (typeof ref === 'function') {
    const cleanup = ref(node)
    return typeof cleanup === 'function' ? cleanup : () => void ref(null)
  }
  if (!ref) return () => {}
  ref.current = node
  return () => {
    ref.current = null
  }
}

/**
 * Renders its single child with the given properties added, so that any element of the caller can be a trigger.
 * Handlers of both run, the child's own first; references of both reach the element.
 */
export function MergedChild({ children, ref, ...props }: TriggerProps & { children: ReactNode }) {
  // Throws unless there is exactly one element: text, a fragment's worth of siblings or nothing at
  // all will not do.
  const child = Children.only(children) as ReactElement<Props>
  const childRef = child.props.ref as Ref<HTMLElement> | undefined
  // Memoised, because a new ref function on each render would make React detach and attach both
  // refs every time.
  const mergedRef = useCallback(
    (node: HTMLElement | null) => {
      if (!node) return
      const detach = [attach(childRef, node), attach(ref, node)]
      return () => {
        for (const end of detach) end()
      }
    },
    [childRef, ref],
  )
  return cloneElement(child, { ...mergeProps(props as Props, child.props), ref: mergedRef })
}
