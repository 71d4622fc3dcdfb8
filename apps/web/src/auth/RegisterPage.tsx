/*
 * Creates an account, or shows a notice while registration is closed. The form checks its data
 * against the shared schema and the minimum age, sends the cleaned result and then stores the
 * session. Errors from these checks and from the server meet in one record by field, and what fits
 * no field appears below the form. If an earlier attempt got no answer, a later conflict leads to
 * a sign-in with the data of that attempt, since the account may already exist.
 */
import { registerSchema } from '@kelva/contract/authSchemas'
import { LIMITS } from '@kelva/contract/limits'
import type { SitePage } from '@kelva/contract/sitePages'
import { isValidUsername, suggestUsername } from '@kelva/contract/validators'
import { toCode } from '@kelva/shared/folding'
import { Banner, Button, Checkbox, Input } from '@kelva/ui'
import { type FormEvent, type ReactNode, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useSearchParams } from 'react-router'
import { applySession } from '../core/account/session'
import { CLIENT_PLATFORM } from '../core/host/config'
import { siteLink } from '../core/host/siteLinks'
import { isUnanswered } from '../core/server/attempts'
import { apiErrorField, apiErrorText } from '../core/server/errorTexts'
import { cleanTyped } from '../core/texts/cleanTyped'
import { useLanguage } from '../core/texts/i18n'
import { useSubmission } from '../shell/parts/useSubmission'
import { AuthLayout } from './AuthLayout'
import { adoptDeviceTimeZone } from './adoptDeviceTimeZone'
import { register, signIn } from './api'
import { BirthDateFields } from './BirthDateFields'
import { EMPTY_BIRTH_DATE, toBirthDate, useBirthDateValidator, useUnderageErrorText } from './birthDate'
import { useRegistrationConfig } from './registrationConfig'

/**
 * A missing entry means that the field has no error.
 */
type FieldErrors = Partial<Record<string, string>>

/** Fields with a place for their error, and what is wrong with one that the rules refuse. */
const PROBLEMS = {
  email: 'register.emailInvalid',
  displayName: 'register.displayNameRequired',
  username: 'register.usernameInvalid',
  password: 'register.passwordShort',
  dateOfBirth: 'register.birthInvalid',
  acceptTerms: 'register.acceptRequired',
} as const

/**
 * Narrows a name from the schema or the server to a field that can show an error. An undefined
 * name gives false.
 */
const isField = (name: unknown): name is keyof typeof PROBLEMS => typeof name === 'string' && name in PROBLEMS

export function RegisterPage() {
  const { t } = useTranslation(['auth', 'common'])
  const language = useLanguage()
  // Passed on to the login link, so that the way back survives a change between the two pages.
  const next = useSearchParams()[0].get('next')
  // closed holds texts by language. An empty or absent one for the current language gives way to
  // the general notice.
  const { closed, minAge } = useRegistrationConfig()
  return (
    <AuthLayout
      title={t('register.title')}
      subtitle={t('register.subtitle')}
      footer={
        <>
          {t('register.haveAccount')}{' '}
          <Link to={next === null ? '/login' : `/login?next=${encodeURIComponent(next)}`}>{t('register.login')}</Link>
        </>
      }
    >
      {closed ? (
        <Banner tone="warning" icon="info">
          {closed[language] || t('common:errors.registrationClosed')}
        </Banner>
      ) : (
        <RegisterForm minAge={minAge} />
      )}
    </AuthLayout>
  )
}

/**
 * A component of its own, so the state of the form does not exist while registration is closed.
 */
function RegisterForm({ minAge }: { minAge: number }) {
  const { t } = useTranslation(['auth', 'common'])
  const language = useLanguage()
  const [email, setEmail] = useState('')
  const [displayName, setDisplayName] = useState('')
  /** Null until the person types a username of their own; until then it follows the display name. */
  const [typedUsername, setTypedUsername] = useState<string | null>(null)
  const [password, setPassword] = useState('')
  const [birth, setBirth] = useState(EMPTY_BIRTH_DATE)
  const [acceptTerms, setAcceptTerms] = useState(false)
  const [errors, setErrors] = useState<FieldErrors>({})
  const birthProblem = useBirthDateValidator({ minAge })
  const underageText = useUnderageErrorText()
  // tellFailure is declared further down, which works because function declarations are hoisted.
  // When it returns null, the failure already stands beside a field and no text is due below the
  // form.
  const { isSending, error: formError, setError: setFormError, submit: send } = useSubmission(tellFailure)
  /** The data sent without an answer. The account may exist by now, with the names entered here. */
  const unanswered = useRef<{ email: string; password: string }>(null)

  // With ?? an emptied username stays empty; || would bring the suggestion back. Without a display
  // name there is nothing to suggest and the result is empty too.
  const username = typedUsername ?? (displayName && suggestUsername(displayName))
  // An empty username is not criticised while the person is still filling in the form; submitting
  // reports it.
  const usernameProblem = username !== '' && !isValidUsername(username) ? t('register.usernameHelp') : undefined

  /** The error of a field disappears when the field is changed. */
  const clearError = (field: string) => setErrors(({ [field]: _, ...others }) => others)

  // Shared by the checkbox and the clickable text beside it.
  function changeTerms(accept: boolean) {
    setAcceptTerms(accept)
    clearError('acceptTerms')
  }

  /** Beside the field that is to blame, or below the form. */
  function tellFailure(failure: unknown): string | null {
    // Checked before the field, because such a refusal can also name dateOfBirth and would then
    // get the more general text.
    const underage = underageText(failure)
    // The server may name a part of the birth date.
    const field = apiErrorField(failure)?.split('.')[0]
    // A name such as "dateOfBirth.year" has been cut to "dateOfBirth" by now. Setting a new record
    // drops any other field errors.
    if (underage) setErrors({ dateOfBirth: underage })
    else if (isField(field)) setErrors({ [field]: apiErrorText(failure, t(PROBLEMS[field])) })
    else return apiErrorText(failure)
    return null
  }

  // Suppose the first attempt creates the account but its answer is lost. The second then fails
  // with a conflict over the email or username, although the account is the person's own. Signing
  // in with the first attempt's data resolves this.
  async function createAccount(form: { email: string; password: string }) {
    // Read before the request, since a failure without an answer overwrites the reference with the
    // current form.
    const earlier = unanswered.current
    try {
      return await register(form)
    } catch (failure) {
      if (isUnanswered(failure)) unanswered.current = form
      // Without an earlier attempt, or when the server objects to something else, the conflict
      // cannot come from this form's own account and the failure is passed on.
      if (!earlier || !['email', 'username'].includes(apiErrorField(failure) ?? '')) throw failure
      // Uses the earlier email and password, because the form may have been edited since. If the
      // sign-in fails, the person sees the original conflict and not the error of a sign-in they
      // did not ask for.
      return await signIn(earlier.email, earlier.password).catch(() => {
        throw failure
      })
    }
  }

  function submit(event: FormEvent) {
    event.preventDefault()
    // Done before the checks, so the old text goes even if nothing is sent this time.
    setFormError(null)
    // The parsed data is what gets sent, not the raw state: the schema also cleans it, for
    // instance the spaces and capitals of an email.
    const checked = registerSchema.safeParse({
      email,
      displayName,
      username,
      password,
      dateOfBirth: toBirthDate(birth),
      acceptTerms,
      locale: language,
      platform: CLIENT_PLATFORM,
    })
    // The age is checked apart from the schema and even when that has failed, so all problems show
    // at once.
    const tooYoung = birthProblem(birth)
    if (!checked.success || tooYoung) {
      // Entered first, so that the ??= below keeps it in front of a schema message for the same
      // field.
      const found: FieldErrors = tooYoung ? { dateOfBirth: tooYoung } : {}
      // With valid data but too low an age there is no error object, and the loop has nothing to
      // do.
      for (const { code, path } of checked.error?.issues ?? []) {
        const [field] = path
        // The locale and platform are in the schema too, but have no field to show an error at.
        if (!isField(field)) continue
        // One field can have several issues; the first one stays. A password beyond the maximum
        // gets its own text, as the usual one says that it is too short.
        found[field] ??= t(field === 'password' && code === 'too_big' ? 'register.passwordLong' : PROBLEMS[field])
      }
      return setErrors(found)
    }
    setErrors({})
    void send(async () => {
      // The sign-in inside createAccount can also end in a further step, such as a second factor.
      // This page has no screen for that, so it reports that the account exists.
      const outcome = await createAccount(checked.data)
      // The guard of this page then leads to the first steps.
      if (outcome.kind !== 'session') return setFormError(t('register.exists'))
      applySession(outcome)
      // Comes after the session is applied, as it concerns the new account, and is not awaited, so
      // the form does not wait for it.
      void adoptDeviceTimeZone()
    })
  }

  return (
    <form className="auth-form" noValidate onSubmit={submit}>
      <Input
        label={t('register.email')}
        name="email"
        type="email"
        inputMode="email"
        autoComplete="email"
        autoFocus
        error={errors.email}
        value={email}
        onChange={(event) => {
          setEmail(event.target.value)
          clearError('email')
        }}
      />
      <Input
        label={t('register.displayName')}
        name="displayName"
        autoComplete="nickname"
        maxLength={LIMITS.displayNameLength}
        help={t('register.displayNameHelp')}
        error={errors.displayName}
        value={displayName}
        onChange={(event) => {
          setDisplayName(event.target.value)
          clearError('displayName')
          // A derived username changes along with the display name, so its error is outdated as
          // well. One typed by the person is unaffected and keeps its error.
          if (typedUsername === null) clearError('username')
        }}
      />
      <Input
        label={t('register.username')}
        name="username"
        icon="mention"
        autoComplete="username"
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        help={t('register.usernameHelp')}
        error={errors.username ?? usernameProblem}
        value={username}
        onChange={(event) => {
          // From here on the username is no longer derived, even if the cleaned text is empty.
          // "DENIZ." is stored as "deniz.", with the caret kept in place.
          setTypedUsername(cleanTyped(event.target, toCode))
          clearError('username')
        }}
      />
      <Input
        label={t('register.password')}
        name="password"
        type="password"
        autoComplete="new-password"
        help={t('register.passwordHelp')}
        error={errors.password}
        value={password}
        onChange={(event) => {
          setPassword(event.target.value)
          clearError('password')
        }}
      />
      <BirthDateFields
        value={birth}
        onChange={(draft) => {
          setBirth(draft)
          clearError('dateOfBirth')
        }}
        error={errors.dateOfBirth}
        minAge={minAge}
      />
      <div className="auth-terms">
        <Checkbox
          checked={acceptTerms}
          onCheckedChange={changeTerms}
          label={t('register.acceptPrefix')}
          invalid={errors.acceptTerms !== undefined}
        />
        <span>
          <span className="auth-terms-text" onClick={() => changeTerms(!acceptTerms)}>
            {t('register.acceptPrefix')}
          </span>{' '}
          <LegalLink page="terms" /> {t('register.and')} <LegalLink page="guidelines" />
        </span>
      </div>
      <p className="auth-hint">
        {t('register.privacyPrefix')} <LegalLink page="privacy" /> {t('register.privacyAnd')} <LegalLink page="kvkk" />
        {t('register.privacySuffix')}
      </p>
      {errors.acceptTerms && <FormError>{errors.acceptTerms}</FormError>}
      {formError && <FormError>{formError}</FormError>}
      <Button type="submit" size="lg" block loading={isSending}>
        {t('register.submit')}
      </Button>
    </form>
  )
}

/**
 * The alert role lets screen readers announce the text when it appears.
 */
const FormError = ({ children }: { children: ReactNode }) => (
  <p className="auth-error" role="alert">
    {children}
  </p>
)

/**
 * The intersection admits names that are pages of the site and also have a title under "legal".
 */
function LegalLink({ page }: { page: SitePage & ('terms' | 'privacy' | 'kvkk' | 'guidelines') }) {
  const { t } = useTranslation('common')
  // Opens in a new tab, so reading the terms does not cost the person a half-filled form.
  return (
    <a href={siteLink(page, useLanguage())} target="_blank" rel="noopener noreferrer">
      {t(`legal.${page}`)}
    </a>
  )
}
