/** Some changes need a fresh code. The server's refusal says so; after the code the change is sent again. */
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

/** The user has cancelled the question. No error is shown for that. */
export class SudoCancelledError extends Error {
  constructor() {
    super('sudo cancelled')
  }
}

type Run = <Answer>(action: () => Promise<Answer>) => Promise<Answer>

const SudoContext = createContext<{ run: Run } | null>(null)

/** `run` starts a change that may need a code, and asks for the code if so. */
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
 * One code serves every waiting change. Each page has its own provider: when the person leaves the page, the question
 * is closed and its changes are cancelled.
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
          // A slow refusal may arrive after a code was accepted for another change. No code can be used twice.
          if (acceptedCodes.current === codesBefore) {
            await new Promise<void>((resolve, reject) => {
              waiting.current.push({ resolve, reject })
              setIsAsking(true)
            })
          }
          return action()
        })
      } catch (error) {
        // A person who left during the request believes that the change was saved, and its own error message is gone.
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
