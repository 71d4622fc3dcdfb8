import { useEffect, useState } from 'react'
import { API_BASE_URL } from '../core/config'
import { MINIMUM_AGE } from './birthDate'

export interface RegistrationConfig {
  /** Why nobody can register now, perhaps in empty words; null while registration is open. */
  closed: { tr: string; en: string } | null
  minAge: number
}

interface PublicConfig {
  registrationOpen?: boolean
  registrationClosedMessage?: { tr: string; en: string } | null
  signupMinAge?: number
}

/** Whether and from which age people can register. Until the answer comes, and without one, registration is open. */
export function useRegistrationConfig(): RegistrationConfig {
  const [config, setConfig] = useState<RegistrationConfig>({ closed: null, minAge: MINIMUM_AGE })
  useEffect(() => {
    let isShown = true
    readPublicConfig().then(
      ({ registrationOpen, registrationClosedMessage, signupMinAge }) => {
        if (!isShown) return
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

async function readPublicConfig(): Promise<PublicConfig> {
  const response = await fetch(`${API_BASE_URL}/api/v1/config/public`, { credentials: 'include' })
  return response.ok ? response.json() : {}
}
