import type { ReactNode } from 'react'
import './channel.css'

/** The messages of a channel over its composer. As high as its container has room for, unless told otherwise. */
export const SampleChannel = ({ height, children }: { height?: number; children: ReactNode }) => (
  <div className="sample-channel" style={{ height }}>
    {children}
  </div>
)
