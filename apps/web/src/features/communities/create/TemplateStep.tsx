import type { CommunityTemplate } from '@kelva/contract/communities'
import type { CommunityTemplateKind } from '@kelva/contract/tables'
import { Badge, Button, joinClassNames, Skeleton } from '@kelva/ui'
import type { useCommunityTemplates } from '../../../core/communities/communities'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { radioItemProps } from '../../../shell/parts/radioItems'
import { ONE_CLICK } from './wizardModel'

const PLACEHOLDERS = [0, 1, 2, 3, 4]

interface TemplateStepProps {
  templates: ReturnType<typeof useCommunityTemplates>
  suggested: CommunityTemplateKind | null
  value: CommunityTemplateKind
  onChange: (id: CommunityTemplateKind) => void
}

export function TemplateStep({ templates, suggested, value, onChange }: TemplateStepProps) {
  const { t } = useI18nNamespace('community')
  const errorText = useApiErrorText()
  if (templates.isPending) {
    return (
      <div className="cwiz-cards" aria-busy="true">
        {PLACEHOLDERS.map((key) => (
          <Skeleton key={key} h={128} r="var(--radius-lg)" />
        ))}
      </div>
    )
  }
  if (!templates.data) {
    return (
      <div className="cwiz-failure">
        <DialogError text={errorText(templates.error)} />
        <Button variant="secondary" icon="refresh" onClick={() => void templates.refetch()}>
          {t('actions.retry')}
        </Button>
      </div>
    )
  }
  const ids = templates.data.map(({ id }) => id)
  return (
    <div role="radiogroup" aria-label={t('wizard.steps.template.title')} className="cwiz-cards" {...ONE_CLICK}>
      {templates.data.map((template) => (
        <button
          key={template.id}
          {...radioItemProps(ids, template.id, value, onChange)}
          className={joinClassNames('cwiz-card', template.id === value && 'is-on')}
        >
          <TemplateCard template={template} isSuggested={template.id === suggested} />
        </button>
      ))}
    </div>
  )
}

function TemplateCard({ template, isSuggested }: { template: CommunityTemplate; isSuggested: boolean }) {
  const { t } = useI18nNamespace('community')
  const { name, description, categories, roles } = template
  const channels = categories.reduce((sum, category) => sum + category.channels.length, 0)
  return (
    <>
      <span className="cwiz-card-head">
        <span className="qv-t-h3">{name}</span>
        {isSuggested && <Badge tone="accent">{t('wizard.suggested')}</Badge>}
      </span>
      <span className="qv-t-sm qv-c-2">{description}</span>
      <span className="qv-t-caption qv-c-3 cwiz-card-foot">
        {t('wizard.templateCounts', { channels, roles: roles.length })}
      </span>
    </>
  )
}
