import { Input, type InputProps } from '@kelva/ui'
import { cleanTyped } from '../../core/texts/cleanTyped'

interface TwoStepCodeInputProps extends Pick<InputProps, 'label' | 'help' | 'error' | 'autoFocus'> {
  value: string
  onChange: (code: string) => void
}

/** The longest code that the server reads. */
const LONGEST = 20

const withoutSpaces = (text: string) => text.replace(/\s/g, '').slice(0, LONGEST)

/**
 * For a code of the authenticator app or a backup code, which has letters too. Apps show theirs as "123 456", and so it is
 * pasted.
 */
export const TwoStepCodeInput = ({ onChange, ...field }: TwoStepCodeInputProps) => (
  <Input
    {...field}
    autoComplete="one-time-code"
    autoCapitalize="none"
    spellCheck={false}
    onChange={(event) => onChange(cleanTyped(event.target, withoutSpaces))}
  />
)
