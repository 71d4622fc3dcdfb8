import { Input } from '@kelva/ui'

const CODE_LENGTH = 20

interface TwoStepCodeInputProps {
  label: string
  help: string
  value: string
  onChange: (code: string) => void
}

/** For a code of the authenticator app or a backup code, which has letters too. */
export const TwoStepCodeInput = ({ onChange, ...field }: TwoStepCodeInputProps) => (
  <Input
    {...field}
    autoComplete="one-time-code"
    autoCapitalize="none"
    spellCheck={false}
    maxLength={CODE_LENGTH}
    onChange={(event) => onChange(event.target.value)}
  />
)
