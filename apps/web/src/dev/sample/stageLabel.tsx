import type { ReactNode } from 'react'

/** The caption over a part of a story's stage, in Turkish whatever the interface speaks. */
export const stageLabel = (text: ReactNode) => (
  <span className="qv-stage-label" lang="tr">
    {text}
  </span>
)
