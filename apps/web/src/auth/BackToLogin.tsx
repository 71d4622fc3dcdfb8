/*
 * A link to the login page, labelled in the current language.
 */
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

export function BackToLogin() {
  const { t } = useTranslation('auth')
  return <Link to="/login">{t('forgot.back')}</Link>
}
