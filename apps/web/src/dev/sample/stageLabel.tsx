/** The caption over a part of a story's stage, in Turkish whatever the interface speaks. */
export const stageLabel = (text: string) => (
  <span className="qv-stage-label" lang="tr">
    {text}
  </span>
)
