import { Badge, EmptyState, joinClassNames, Segmented } from '@kelva/ui'
import '@kelva/ui/components/NavRow/NavRow.css'
import type { LocaleCode } from '@kelva/contract/records'
import type { EmailTemplate, EmailTemplates } from '@kelva/contract/staff/announcements'
import { useState } from 'react'
import { StaffData, StaffSectionHeader, useStaffI18n } from '../kit'
import { useEmailPreview, useStaffEmails } from './api'
import { EmailTestButton } from './EmailTestButton'
import './emails.css'

const LOCALES = ['tr', 'en'] as const
const VIEWS = ['html', 'text'] as const
type EmailView = (typeof VIEWS)[number]

/** Every e-mail template of the platform, as recipients see it. */
export function EmailTemplatesPage() {
  const { t } = useStaffI18n()
  return (
    <>
      <StaffSectionHeader title={t('sections.emails')} description={t('emails.lead')} />
      <StaffData query={useStaffEmails()}>{(answer) => <Templates {...answer} />}</StaffData>
    </>
  )
}

function Templates({ templates, testAddress }: EmailTemplates) {
  const { t, lang } = useStaffI18n()
  const [chosen, setChosen] = useState<string>()
  const [locale, setLocale] = useState<LocaleCode>(lang)
  const [view, setView] = useState<EmailView>('html')
  const selected = chosen ?? templates[0]?.name
  return (
    <div className="staff-emails">
      <nav className="staff-emails-list" aria-label={t('sections.emails')}>
        {templates.map((template) => (
          <TemplateEntry
            key={template.name}
            template={template}
            isCurrent={template.name === selected}
            onSelect={() => setChosen(template.name)}
          />
        ))}
      </nav>
      <div className="staff-emails-panel">
        <div className="staff-emails-bar">
          <Segmented
            label={t('emails.locale')}
            value={locale}
            options={LOCALES.map((value) => ({ value, label: t(`emails.locales.${value}`) }))}
            onValueChange={setLocale}
          />
          <Segmented
            label={t('emails.view')}
            value={view}
            options={VIEWS.map((value) => ({ value, label: t(`emails.views.${value}`) }))}
            onValueChange={setView}
          />
          {selected && <EmailTestButton name={selected} locale={locale} address={testAddress} />}
        </div>
        {selected ? (
          <Preview name={selected} locale={locale} view={view} />
        ) : (
          <EmptyState kind="no-messages" size={110} headingLevel={2} title={t('emails.pick')} />
        )}
      </div>
    </div>
  )
}

interface TemplateEntryProps {
  template: EmailTemplate
  isCurrent: boolean
  onSelect: () => void
}

function TemplateEntry({ template: { name, internal }, isCurrent, onSelect }: TemplateEntryProps) {
  const { t } = useStaffI18n()
  return (
    <button
      type="button"
      aria-current={isCurrent || undefined}
      className={joinClassNames('qv-navrow', isCurrent && 'is-active')}
      onClick={onSelect}
    >
      <span className="qv-truncate">{t(`emails.names.${name}`, { defaultValue: name })}</span>
      {internal && (
        <span className="qv-navrow-meta">
          <Badge tone="outline">{t('emails.internal')}</Badge>
        </span>
      )}
    </button>
  )
}

function Preview({ name, locale, view }: { name: string; locale: LocaleCode; view: EmailView }) {
  const { t } = useStaffI18n()
  return (
    <StaffData query={useEmailPreview(name, locale)} rows={6}>
      {({ subject, html, text }) => (
        <>
          <p className="qv-t-sm staff-emails-subject">
            {t('emails.subject')} <b>{subject}</b>
          </p>
          {view === 'html' ? (
            <iframe
              // A frame that changed its letter would keep the one before in the browser's history.
              key={html}
              title={t('emails.frame', { subject })}
              // Nothing is allowed in the frame. A link would still load its page here; as a new window it is blocked.
              sandbox=""
              srcDoc={`<base target="_blank">${html}`}
              className="staff-emails-frame"
            />
          ) : (
            <pre className="staff-emails-text">{text}</pre>
          )}
        </>
      )}
    </StaffData>
  )
}
