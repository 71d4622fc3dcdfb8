/** The small screens that finish something begun elsewhere: one piece of code, since one often leads to the next. */
export { ForgotPage } from './ForgotPage'
export { MfaPage } from './MfaPage'
export { QrPage } from './QrPage'
export { ResetPage } from './ResetPage'
export { VerifyDevicePage } from './VerifyDevicePage'
export { VerifyEmailPage } from './VerifyEmailPage'
