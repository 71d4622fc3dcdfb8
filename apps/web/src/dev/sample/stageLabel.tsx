/** The caption over a part of a story's stage. */
export const stageLabel = (text: string) => <span className="qv-stage-label">{text}</span>
