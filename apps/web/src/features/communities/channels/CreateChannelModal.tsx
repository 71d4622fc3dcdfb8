/*
 * Shows the dialog that creates a channel or, with `category` set, a category. What the user types
 * stays as raw text, and the name to be stored is derived from it on each render; that derived
 * name decides whether the form can be sent, which help or error the field shows, and what goes to
 * the server. `create` sends the request through `useSubmission`, which supplies the sending state
 * and the error text for the dialog. `CategoryField` offers the parents under which the user may
 * create channels.
 */
import type { CommunityMember } from '@kelva/contract/communities'
import type { ChannelType, Snowflake } from '@kelva/contract/records'
import { storedChannelName } from '@kelva/contract/validators'
import { Icon, Input, SelectField, Switch, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useShallow } from 'zustand/react/shallow'
import { channelIcon } from '../../../core/communities/channelIcons'
import { selectChannelTree } from '../../../core/realtime/channels'
import { selectHasChannelPermission, useHasCommunityPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { AccessCard } from './AccessCard'
import { createChannel } from './api'
import { ChannelKindPicker } from './ChannelKindPicker'
import { CHANNEL_KINDS, type ChannelKind } from './channelTypes'
import './channels.css'
import { stillHere } from '../../../core/routes/stillHere'

/**
 * Limits the raw text in the field, before `storedChannelName` turns it into the stored form.
 */
const NAME_LENGTH = 100

interface CreateChannelModalProps {
  communityId: Snowflake
  parentId: Snowflake | null
  /** Creates a category instead of a channel. */
  category: boolean
  initialType?: ChannelType
  onClose: () => void
}

export function CreateChannelModal({ communityId, parentId, category, initialType, onClose }: CreateChannelModalProps) {
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  const { toast } = useToast()
  // `initialType` may be a type that the picker doesn't offer, such as CATEGORY; the search then
  // finds nothing and the picker starts at TEXT.
  const [kind, setKind] = useState<ChannelKind>(CHANNEL_KINDS.find((one) => one === initialType) ?? 'TEXT')
  const [input, setInput] = useState('')
  // `parentId` is only the starting choice. Later changes of the prop don't move the selection,
  // which belongs to the user from then on.
  const [parent, setParent] = useState(parentId)
  const [isPrivate, setIsPrivate] = useState(false)
  const [roleIds, setRoleIds] = useState<readonly Snowflake[]>([])
  const [members, setMembers] = useState<readonly CommunityMember[]>([])
  const { isSending, error, submit } = useSubmission(useApiErrorText())

  const type = category ? 'CATEGORY' : kind
  // Empty when the input gives no usable name, which blocks the submission. The type is part of
  // the rule, so switching the kind can change the stored name while the input stays the same.
  const name = storedChannelName(type, input)
  // Tells an untouched field from an unusable one: spaces alone show no error, while text that
  // gives no name does. The preview of the stored name appears when it differs from this text.
  const typed = input.trim()
  /** The text for a channel, or its counterpart for a category. */
  const text = (key: string, values?: Record<string, string>) =>
    t(`createChannel.${key}${category ? 'Category' : ''}`, values)

  function create() {
    if (!name) return
    // Taken before the request starts, because its result is asked after the answer arrives and
    // must refer to the place where the user submitted.
    const isHere = stillHere()
    void submit(async () => {
      // Roles and members stay in the state when the private switch is turned off again, so that
      // turning it on brings them back. They must therefore be emptied here for a public channel.
      // A category is sent without a parent, whatever `parentId` was given.
      const channel = await createChannel(communityId, {
        name,
        type,
        parentId: category ? null : parent,
        private: isPrivate,
        roleIds: isPrivate ? [...roleIds] : [],
        userIds: isPrivate ? members.map(({ user }) => user.id) : [],
      })
      // Reached only if the request succeeded. The name comes from the answer, so the message
      // shows what the server stored.
      toast({ tone: 'success', title: text('done', { name: channel.name }) })
      onClose()
      // A new channel is opened unless the user has moved elsewhere in the meantime; a new
      // category is not navigated to.
      if (!category && isHere()) navigate(`/c/${communityId}/${channel.id}`)
    })
  }

  return (
    <FormDialog
      size="md"
      title={text('title')}
      description={text('description')}
      submitLabel={text('submit')}
      canSubmit={Boolean(name)}
      isSending={isSending}
      onSubmit={create}
      onClose={onClose}
    >
      {!category && <ChannelKindPicker value={kind} onChange={setKind} />}
      <Input
        label={text('name')}
        icon={channelIcon(type)}
        placeholder={category ? t('createChannel.placeholderCategory') : t(`createChannel.placeholder.${kind}`)}
        maxLength={NAME_LENGTH}
        autoFocus
        value={input}
        onChange={(event) => setInput(event.target.value)}
        help={!category && name && name !== typed ? t('createChannel.slugPreview', { name }) : undefined}
        error={typed && !name ? t('createChannel.nameInvalid') : undefined}
      />
      {!category && <CategoryField communityId={communityId} value={parent} onChange={setParent} />}
      <div className="ch-private">
        <Icon name="lock" size={18} />
        <div>
          <div className="qv-t-label">{text('private')}</div>
          <div className="qv-t-caption qv-c-3">
            {t(category ? 'createChannel.privateCategoryHelp' : 'createChannel.privateHelp')}
          </div>
        </div>
        <Switch checked={isPrivate} label={text('private')} onCheckedChange={setIsPrivate} />
      </div>
      {isPrivate && (
        <AccessCard
          communityId={communityId}
          roleIds={roleIds}
          onRolesChange={setRoleIds}
          members={members}
          onMembersChange={setMembers}
        />
      )}
      <DialogError text={error} />
    </FormDialog>
  )
}

function CategoryField({
  communityId,
  value,
  onChange,
}: {
  communityId: Snowflake
  value: Snowflake | null
  /**
   * Gets null when the option without a category is chosen, since a select element can only carry
   * the empty string for it.
   */
  onChange: (categoryId: Snowflake | null) => void
}) {
  const { t } = useTranslation('community')
  // People who manage only single categories may not create channels outside of them.
  const categories = useGatewayStore(
    useShallow((state) =>
      selectChannelTree(state, communityId)
        .categories.map(({ category }) => category)
        .filter(({ id }) => selectHasChannelPermission(state, id, 'MANAGE_CHANNELS')),
    ),
  )
  // The permission for the whole community decides whether the option without a category is
  // offered; the list above is filtered by the permission on each single category.
  const canLeaveLoose = useHasCommunityPermission(communityId, 'MANAGE_CHANNELS')
  // Without a category to offer, the field disappears and the parent chosen in the dialog stays as
  // it was.
  if (categories.length === 0) return null
  return (
    <SelectField
      label={t('createChannel.category')}
      value={value ?? ''}
      onChange={(event) => onChange(event.target.value || null)}
    >
      {canLeaveLoose && <option value="">{t('createChannel.noCategory')}</option>}
      {categories.map(({ id, name }) => (
        <option key={id} value={id}>
          {name}
        </option>
      ))}
    </SelectField>
  )
}
