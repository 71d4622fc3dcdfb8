import { Button, type ButtonProps, Tooltip } from '@kelva/ui'
import './panels.css'

interface UnavailableButtonProps extends Pick<ButtonProps, 'variant' | 'size' | 'icon' | 'children'> {
  reason: string
}

/** A button that cannot be pressed for now, and shows why on hover, keyboard focus or tap. */
export function UnavailableButton({ reason, ...button }: UnavailableButtonProps) {
  return (
    <Tooltip content={reason}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a disabled button takes no focus to show its reason. */}
      <span tabIndex={0} className="cin-unavailable">
        <Button {...button} disabled />
      </span>
    </Tooltip>
  )
}
