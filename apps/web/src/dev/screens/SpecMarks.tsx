import './screens.css'

interface SpecPlace {
  x: number
  y: number
  width: number
}

interface SpecBoxProps extends SpecPlace {
  height: number
  tag: string
  /** The place of the tag; at the top left if absent. */
  corner?: 'bottom-left' | 'top-right' | 'bottom-right'
}

/** Outlines a part of a screen and names it. */
function SpecBox({ x, y, width, height, tag, corner }: SpecBoxProps) {
  return (
    <div className="qv-spec" style={{ left: x, top: y, width, height }}>
      <span className="qv-spec-tag" data-corner={corner}>
        {tag}
      </span>
    </div>
  )
}

/** Marks a distance between two parts of a screen. */
function SpecDimension({ x, y, width, label }: SpecPlace & { label: string }) {
  return (
    <span className="qv-spec-dim" style={{ left: x, top: y, width }}>
      <span>{label}</span>
    </span>
  )
}

/** The measures of the signed-in frame, drawn over it. */
export const APP_SHELL_SPEC = (
  <>
    <SpecBox
      x={0}
      y={0}
      width={1440}
      height={36}
      tag="titlebar · 36 · bg-base · sürükleme alanı"
      corner="bottom-right"
    />
    <SpecBox x={0} y={36} width={76} height={980} tag="rail 76" corner="bottom-left" />
    <SpecBox x={76} y={36} width={264} height={980} tag="L1 · sidebar 264 · radius-xl" corner="bottom-right" />
    <SpecBox x={348} y={36} width={796} height={56} tag="topbar 56" corner="top-right" />
    <SpecBox x={348} y={92} width={796} height={924} tag="L2 · content · flex (min 480)" corner="top-right" />
    <SpecBox x={1152} y={36} width={280} height={980} tag="L1 · aside 280 · daraltılabilir" corner="bottom-left" />
    <SpecDimension x={340} y={500} width={8} label="8" />
    <SpecDimension x={1144} y={500} width={8} label="8" />
  </>
)
