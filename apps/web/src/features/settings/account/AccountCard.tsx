import type { User } from '@kelva/contract/records'
import { Avatar, Badge, Button, Cover, Input, Tooltip } from '@kelva/ui'
import { type ReactNode, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { maskEmail, useStreamerMode } from '../../../core/account/streamerMode'
import { usePerson } from '../../../core/people/usePerson'
import { apiErrorText } from '../../../core/server/errorTexts'
import { useAction } from '../../../shell/parts/useAction'
import { resendVerification } from './api'
import type { AccountForm } from './useAccountForm'

const USERNAME_MAX = 32

/** The user's picture and names, and their sign-in details. */
export function AccountCard({ me, form, onSubmit }: { me: User; form: AccountForm; onSubmit: () => void }) {
  const { t } = useTranslation('settings')
  const person = usePerson(me)
  return (
    <section className="account-card">
      <div className="account-banner">
        <Cover image={{ src: me.bannerUrl ?? null, art: me.bannerArt ?? null }} />
      </div>
      <div className="account-head">
        <Avatar person={person} size={72} status="online" decorative />
        <div className="account-names">
          <div className="qv-t-h3 qv-truncate">{me.displayName}</div>
          <div className="qv-t-sm qv-c-3 qv-truncate">@{me.username}</div>
        </div>
        <Link to="/settings/profiles" replace className="qv-btn qv-btn--secondary qv-btn--sm">
          {t('account.editProfile')}
        </Link>
      </div>
      <form
        noValidate
        className="account-fields"
        onSubmit={(event) => {
          event.preventDefault()
          onSubmit()
        }}
      >
        <UsernameField form={form} />
        <EmailField me={me} form={form} />
        <button type="submit" hidden />
      </form>
    </section>
  )
}

function UsernameField({ form }: { form: AccountForm }) {
  const { t } = useTranslation('settings')
  const { value, problems } = form
  if (!form.isEditing('username')) {
    return (
      <ShownField label={t('account.username')} onEdit={() => form.edit('username')}>
        {value.username}
      </ShownField>
    )
  }
  return (
    <Input
      autoFocus
      label={t('account.username')}
      help={t('account.usernameHelp')}
      error={problems.username && t(`account.${problems.username}`)}
      maxLength={USERNAME_MAX}
      autoComplete="username"
      autoCapitalize="none"
      spellCheck={false}
      value={value.username}
      onChange={(event) => form.change('username', event.target.value)}
    />
  )
}

function EmailField({ me, form }: { me: User; form: AccountForm }) {
  const { t } = useTranslation('settings')
  const isStreaming = useStreamerMode()
  const [isRevealed, setIsRevealed] = useState(false)
  const { value, problems } = form
  const address = me.email ?? ''

  if (form.isEditing('email')) {
    return (
      <Input
        autoFocus
        type="email"
        inputMode="email"
        label={t('account.email')}
        help={t('account.emailHelp')}
        error={problems.email && t(`account.${problems.email}`)}
        autoComplete="email"
        spellCheck={false}
        className={isStreaming ? 'account-concealed' : undefined}
        value={value.email}
        onChange={(event) => form.change('email', event.target.value)}
      />
    )
  }
  return (
    <ShownField
      label={t('account.email')}
      onEdit={() => form.edit('email')}
      more={!me.emailVerified && <ResendVerification />}
    >
      <span>{isRevealed && !isStreaming ? address : maskEmail(address, isStreaming)}</span>
      {isStreaming ? (
        <Tooltip content={t('account.streamerHidden')}>
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip opens with the focus */}
          <span tabIndex={0} className="account-hidden">
            <Badge>{t('account.streamerBadge')}</Badge>
          </span>
        </Tooltip>
      ) : (
        <button type="button" className="qv-link" onClick={() => setIsRevealed(!isRevealed)}>
          {t(isRevealed ? 'account.hide' : 'account.reveal')}
        </button>
      )}
      {me.emailVerified ? (
        <Badge tone="success" icon="check">
          {t('account.verified')}
        </Badge>
      ) : (
        <Badge tone="warning" icon="clock">
          {t('account.unverified')}
        </Badge>
      )}
    </ShownField>
  )
}

interface ShownFieldProps {
  label: string
  onEdit: () => void
  /** Shown below the value. */
  more?: ReactNode
  children: ReactNode
}

function ShownField({ label, onEdit, more, children }: ShownFieldProps) {
  const { t } = useTranslation('settings')
  const labelId = useId()
  return (
    <div className="account-field">
      <div className="account-field-text">
        <div id={labelId} className="qv-t-label">
          {label}
        </div>
        <div className="account-field-value">{children}</div>
        {more}
      </div>
      <Button size="sm" variant="secondary" aria-describedby={labelId} onClick={onEdit}>
        {t('account.edit')}
      </Button>
    </div>
  )
}

function ResendVerification() {
  const { t } = useTranslation('settings')
  const { isBusy, run } = useAction(apiErrorText)
  const resend = () => run(resendVerification, { done: t('account.verificationSent') })
  return (
    <button type="button" className="qv-link account-resend" aria-disabled={isBusy || undefined} onClick={resend}>
      {t('account.resendVerification')}
    </button>
  )
}
