/*
 * Leads through creating a community or joining one by invite, as a single modal whose content
 * depends on `step`. The answers of the steps are held here and not in the step components, so
 * they survive going back and forth. The numbered steps share a footer with progress, back and
 * continue; the last action sends everything in one request and leads to the `ready` step. The
 * start, join and ready steps have no footer and bring their own buttons.
 */
import type { Community } from '@kelva/contract/records'
import type { CommunityPurpose, CommunityTemplateKind } from '@kelva/contract/tables'
import { Button, Modal, useToast } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { useNavigate } from 'react-router'
import { useCommunityTemplates } from '../../../core/communities/communities'
import { openModal } from '../../../core/frame/shellStores'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { createCommunity } from './api'
import { ChannelsStep } from './ChannelsStep'
import { IdentityStep } from './IdentityStep'
import { JoinStep } from './JoinStep'
import { PurposeStep } from './PurposeStep'
import { ReadyStep } from './ReadyStep'
import { StartStep } from './StartStep'
import { TemplateStep } from './TemplateStep'
import { useIconUpload } from './useIconUpload'
import {
  isNumberedStep,
  ONE_CLICK,
  TEMPLATE_FOR_PURPOSE,
  validateIdentity,
  WIZARD_STEPS,
  type WizardStep,
} from './wizardModel'
import './wizard.css'

interface CreateCommunityWizardProps {
  /** "join" or "create"; any other value first shows that choice. */
  start?: string
  /** The first content of the field for an invite. */
  code?: string
  onClose: () => void
}

/**
 * `join` skips the choice and opens the invite field, `create` goes straight to the first
 * question, and a missing or unknown value lands on `start`.
 */
const firstStep = (start: string | undefined): WizardStep =>
  start === 'join' ? 'join' : start === 'create' ? 'purpose' : 'start'

/** Creates a community from a template, or joins one through an invite. */
export function CreateCommunityWizard({ start, code = '', onClose }: CreateCommunityWizardProps) {
  const { t } = useI18nNamespace('community')
  const navigate = useNavigate()
  const { toast } = useToast()
  const errorText = useApiErrorText()

  const [step, setStep] = useState(() => firstStep(start))
  const [purpose, setPurpose] = useState<CommunityPurpose | null>(null)
  const [name, setName] = useState('')
  const [description, setDescription] = useState('')
  // Holds a template from the beginning, so the template step has a selection even before a
  // purpose has suggested one.
  const [templateId, setTemplateId] = useState<CommunityTemplateKind>('general')
  // Once the user has picked a template, a later change of purpose no longer replaces it.
  const [isTemplatePicked, setIsTemplatePicked] = useState(false)
  const [created, setCreated] = useState<Community | null>(null)
  const { isSending: isCreating, error: createError, submit } = useSubmission(errorText)

  // Written from two sides: by the upload below when it fails, and by the identity step when a
  // file is refused or accepted.
  const [iconError, setIconError] = useState<string | null>(null)
  const upload = useIconUpload((error) => {
    const text = errorText(error)
    setIconError(text)
    // On later steps the error beside the icon is not visible.
    if (step !== 'identity') toast({ id: 'wizard-icon', tone: 'error', title: t('wizard.iconFailed') })
  })

  // The flag is false on the two steps that need no template.
  const templates = useCommunityTemplates(step !== 'start' && step !== 'join')
  // Undefined while the list is loading, after it failed, or if it lacks the chosen id. The steps
  // that depend on a template stay blocked then.
  const template = templates.data?.find(({ id }) => id === templateId)
  // `validateIdentity` returns an entry per problem, so an object without keys means valid.
  const isIdentityValid = Object.keys(validateIdentity(name, description)).length === 0

  function choosePurpose(next: CommunityPurpose) {
    setPurpose(next)
    // Example: choosing a purpose selects its template; after a manual pick, going back and
    // choosing another purpose changes the suggestion but not the selection.
    if (!isTemplatePicked) setTemplateId(TEMPLATE_FOR_PURPOSE[next])
  }

  function openCommunity(id: string) {
    onClose()
    navigate(`/c/${id}`)
  }

  const create = () =>
    submit(async () => {
      // Waits for the icon first, because the request needs its attachment id. If the upload
      // fails, no community is created and the wizard stays on its step.
      const iconAttachmentId = await upload.uploaded()
      const community = await createCommunity({
        name: name.trim(),
        description: description.trim() || undefined,
        template: templateId,
        purpose: purpose ?? undefined,
        iconAttachmentId: iconAttachmentId ?? undefined,
      })
      // Puts the community into the store right away, so that it is known before the next step
      // offers to open it.
      useGatewayStore.getState().apply('COMMUNITY_CREATE', community)
      // Must be set along with the step: the `ready` screen renders nothing without it, and its
      // title contains the name.
      setCreated(community)
      setStep('ready')
    })

  function go(direction: -1 | 1) {
    // Stepping back from the first numbered step gives index -1, which has no entry, so the
    // fallback returns to `start`.
    const index = (WIZARD_STEPS as readonly WizardStep[]).indexOf(step) + direction
    setStep(WIZARD_STEPS[index] ?? 'start')
  }

  // Decides for each numbered step whether the continue button is enabled. Its keys also tell the
  // type of `headings` which steps are left, so a new step without an entry in either fails to
  // compile.
  const canGoOn = {
    purpose: purpose !== null,
    identity: isIdentityValid,
    template: template !== undefined,
    channels: template !== undefined,
  }

  const headings: Record<Exclude<WizardStep, keyof typeof canGoOn>, [string, string]> = {
    start: [t('wizard.startTitle'), t('wizard.startDescription')],
    join: [t('wizard.joinTitle'), t('wizard.joinDescription')],
    ready: [t('wizard.readyTitle', { name: created?.name }), t('wizard.readyDescription')],
  }
  const [title, lead] = isNumberedStep(step)
    ? [t(`wizard.steps.${step}.title`), t(`wizard.steps.${step}.description`)]
    : headings[step]

  // Functions rather than elements, so only the current step is built. A step is unmounted on
  // leaving, and whatever must outlast it belongs in the state above.
  const screens: Record<WizardStep, () => ReactNode> = {
    start: () => <StartStep onCreate={() => setStep('purpose')} onJoin={() => setStep('join')} />,
    join: () => <JoinStep initialText={code} onBack={() => setStep('start')} onOpen={openCommunity} />,
    purpose: () => <PurposeStep value={purpose} onChange={choosePurpose} />,
    // Submitting the form inside this step bypasses the disabled state of the footer button, so
    // validity is checked again here.
    identity: () => (
      <IdentityStep
        name={name}
        onNameChange={setName}
        description={description}
        onDescriptionChange={setDescription}
        upload={upload}
        iconError={iconError}
        onIconErrorChange={setIconError}
        onSubmit={() => isIdentityValid && go(1)}
      />
    ),
    template: () => (
      <TemplateStep
        templates={templates}
        suggested={purpose && TEMPLATE_FOR_PURPOSE[purpose]}
        value={templateId}
        onChange={(id) => {
          setTemplateId(id)
          setIsTemplatePicked(true)
        }}
      />
    ),
    // The error of creating is shown here because this is the step from which the request is sent.
    channels: () =>
      template && (
        <>
          <ChannelsStep name={name.trim()} iconSrc={upload.icon?.preview ?? null} template={template} />
          <DialogError text={createError} />
        </>
      ),
    ready: () =>
      created && (
        <ReadyStep
          community={created}
          onInvite={() => {
            // Closes the wizard and changes the page first; the invite dialog opens after that.
            openCommunity(created.id)
            openModal({ kind: 'invite', communityId: created.id })
          }}
          onOpen={() => openCommunity(created.id)}
          onCopied={() => toast({ tone: 'success', title: t('invite.copied'), id: 'copied' })}
        />
      ),
  }

  // While the community is being created the modal can't be dismissed and the back button is
  // disabled, so the answer finds the wizard still on its last step.
  return (
    <Modal
      open
      size="lg"
      className="cwiz"
      title={title}
      description={lead}
      dismissable={!isCreating}
      losesText={isNumberedStep(step)}
      onOpenChange={(open) => !open && onClose()}
      footer={
        isNumberedStep(step) && (
          <>
            <Progress step={WIZARD_STEPS.indexOf(step) + 1} />
            <Button variant="ghost" disabled={isCreating} onClick={() => go(-1)}>
              {t('actions.back')}
            </Button>
            <Button
              {...ONE_CLICK}
              loading={isCreating}
              disabled={!canGoOn[step]}
              iconRight={step === 'channels' ? undefined : 'chevron-right'}
              onClick={() => (step === 'channels' ? void create() : go(1))}
            >
              {t(step === 'channels' ? 'wizard.create' : 'actions.continue')}
            </Button>
          </>
        )
      }
    >
      {screens[step]()}
    </Modal>
  )
}

/** Shows which of the numbered steps is reached. */
function Progress({ step }: { step: number }) {
  const { t } = useI18nNamespace('community')
  // `step` counts from 1 and the index from 0, so step 2 lights the marks 0 and 1.
  const total = WIZARD_STEPS.length
  return (
    <span className="cwiz-progress" role="img" aria-label={t('wizard.progress', { step, total })}>
      {WIZARD_STEPS.map((name, index) => (
        <i key={name} className={index < step ? 'is-on' : undefined} />
      ))}
    </span>
  )
}
