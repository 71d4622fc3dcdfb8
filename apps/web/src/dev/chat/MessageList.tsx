import type { ReactNode } from 'react'

/** Messages as they follow each other in a channel. */
export const MessageList = ({ children }: { children: ReactNode }) => (
  <div className="qv-msgs" style={{ paddingBlock: '24px 20px' }}>
    {children}
  </div>
)
