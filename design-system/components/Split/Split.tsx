import type { ComponentPropsWithRef } from 'react'
import { joinClassNames } from '../../joinClassNames'
import './Split.css'

/** Joins its buttons into one control: a main action with a chevron that opens a menu. */
export function Split({ className, ...rest }: ComponentPropsWithRef<'span'>) {
  return <span {...rest} className={joinClassNames('qv-split', className)} />
}
