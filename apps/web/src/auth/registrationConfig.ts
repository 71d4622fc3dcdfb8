import { MINIMUM_AGE } from '@kelva/contract/validators'
import { useEffect, useState } from 'react'
import { readPublicConfig } from '../core/server/publicConfig'

export interface RegistrationConfig {
  /** Why nobody can register now, perhaps in empty words; null while registration is open. */
  closed: { tr: string; en: string } | null
  minAge: number
}

interface PublicConfig {
  registrationOpen: boolean
  registrationClosedMessage: { tr: string; en: string } | null
  signupMinAge: number
}

/** Whether and from which age people can register. Until the answer comes, and without one, registration is open. */
export function useRegistrationConfig(): RegistrationConfig {
  const [config, setConfig] = useState<RegistrationConfig>({ closed: null, minAge: MINIMUM_AGE })
  useEffect(() => {
    let isShown = true
    readPublicConfig<PublicConfig>().then(
      (config) => {
        if (!isShown || !config) return
        const { registrationOpen, registrationClosedMessage, signupMinAge } = config
        setConfig({
          closed: registrationOpen === false ? (registrationClosedMessage ?? { tr: '', en: '' }) : null,
          minAge: Math.max(MINIMUM_AGE, typeof signupMinAge === 'number' ? signupMinAge : 0),
        })
      },
      () => {}, // The server refuses a closed registration in any case.
    )
    return () => {
      isShown = false
    }
  }, [])
  return config
}
