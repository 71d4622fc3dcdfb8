/** Some changes ask who makes them for a fresh code. The server says when; then the change is sent once more. */
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { ApiError, api } from '../../../core/server/api'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { TwoStepCodeInput } from '../../../shell/parts/TwoStepCodeInput'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { useStaffErrorText } from './errorText'
import { staffQueryKeys } from './queries'
import { useStaffI18n } from './texts'

const CODE_MIN = 6

/** Somebody thought better of it. Nothing is said about that. */
export class SudoCancelledError extends Error {
  constructor() {
    super('sudo cancelled')
  }
}

type Run = <Answer>(action: () => Promise<Answer>) => Promise<Answer>

const SudoContext = createContext<{ run: Run } | null>(null)

/** `run` does something that may need a code, and asks for it. */
export function useSudo(): { run: Run } {
  const sudo = useContext(SudoContext)
  if (!sudo) throw new Error('useSudo outside SudoProvider')
  return sudo
}

const needsCode = (error: unknown) => error instanceof ApiError && error.code === 'STAFF_SUDO_REQUIRED'

interface Waiting {
  resolve: () => void
  reject: (error: SudoCancelledError) => void
}

/**
 * One code serves everything that waits for one. Each page has a provider of its own: a question asked there is taken back
 * when the person leaves, and with it what it was for.
 */
export function SudoProvider({ children }: { children: ReactNode }) {
  const { t } = useStaffI18n()
  const { toast } = useToast()
  const errorText = useStaffErrorText()
  const [isAsking, setIsAsking] = useState(false)
  const waiting = useRef<Waiting[]>([])
  const acceptedCodes = useRef(0)
  const isLeft = useRef(false)

  const cancel = useCallback(() => {
    for (const { reject } of waiting.current.splice(0)) reject(new SudoCancelledError())
    setIsAsking(false)
  }, [])
  const goOn = () => {
    acceptedCodes.current += 1
    for (const { resolve } of waiting.current.splice(0)) resolve()
    setIsAsking(false)
  }

  const run: Run = useCallback(
    async (action) => {
      const codesBefore = acceptedCodes.current
      try {
        return await action().catch(async (error) => {
          if (!needsCode(error) || isLeft.current) throw error
          // A slow refusal may arrive after the code that another change has asked for. No code is good for a second time.
          if (acceptedCodes.current === codesBefore) {
            await new Promise<void>((resolve, reject) => {
              waiting.current.push({ resolve, reject })
              setIsAsking(true)
            })
          }
          return action()
        })
      } catch (error) {
        // Whoever went on while a change was being sent believes that it was made, and what would say why it was not is gone.
        const isUnasked = error instanceof SudoCancelledError
        if (isLeft.current && (isUnasked || error instanceof ApiError)) {
          const why = isUnasked ? t('errors.STAFF_SUDO_REQUIRED') : errorText(error)
          toast({ id: 'staff-left', tone: 'error', title: t('sudo.left'), sub: why })
        }
        throw error
      }
    },
    [t, toast, errorText],
  )

  useLayoutEffect(() => {
    isLeft.current = false
    return () => {
      isLeft.current = true
      cancel()
    }
  }, [cancel])

  const sudo = useMemo(() => ({ run }), [run])
  return (
    <SudoContext value={sudo}>
      {children}
      {isAsking && <SudoCodeDialog onDone={goOn} onCancel={cancel} />}
    </SudoContext>
  )
}

function SudoCodeDialog({ onDone, onCancel }: { onDone: () => void; onCancel: () => void }) {
  const { t } = useStaffI18n()
  const queryClient = useQueryClient()
  const { isSending, error, submit } = useSubmission(useStaffErrorText())
  const [code, setCode] = useState('')

  const confirm = () =>
    submit(async () => {
      const answer = await api.post('/staff/sudo', { code })
      queryClient.setQueryData(staffQueryKeys.me, answer ?? null)
      onDone()
    })

  return (
    <FormDialog
      title={t('sudo.title')}
      description={t('sudo.description')}
      submitLabel={t('sudo.confirm')}
      canSubmit={code.length >= CODE_MIN}
      isSending={isSending}
      onSubmit={confirm}
      onClose={onCancel}
    >
      <TwoStepCodeInput
        label={t('sudo.code')}
        help={t('sudo.help')}
        error={error}
        value={code}
        autoFocus
        onChange={setCode}
      />
    </FormDialog>
  )
}
