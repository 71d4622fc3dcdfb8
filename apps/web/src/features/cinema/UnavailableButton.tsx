import { Button, type ButtonProps, Tooltip } from '@kelva/ui'
import './panels.css'

interface UnavailableButtonProps extends Pick<ButtonProps, 'variant' | 'size' | 'icon' | 'children'> {
  reason: string
}

/** A button that cannot be pressed for now. Its reason is there for the pointer and for the keyboard. */
export const UnavailableButton = ({ reason, ...button }: UnavailableButtonProps) => (
  <Tooltip content={reason}>
    {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a disabled button takes no focus, and its reason would stay unread. */}
    <span tabIndex={0} className="cin-unavailable">
      <Button {...button} disabled />
    </span>
  </Tooltip>
)
