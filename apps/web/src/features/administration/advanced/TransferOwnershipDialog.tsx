/*
 * Lets the owner choose another member, asks for the password and, with two-step verification, for
 * a code, and then requests the transfer. The outcome can be learned in two ways: from the answer
 * to the request, or from the store when the community's ownerId changes. Both can announce the
 * success, and the store's way also closes the dialog. The picker below searches the members and
 * reports the choice upwards, so the dialog owns the heir.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { Member } from '@kelva/contract/records'
import { Banner, Input, RadioGroup, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { useCommunityMembers } from '../../../core/communities/communities'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { useGatewayStore } from '../../../core/realtime/store'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { TwoStepCodeInput } from '../../../shell/parts/TwoStepCodeInput'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { LoadedData } from '../../../shell/settingsKit'
import { transferOwnership } from '../api'
import { MemberName } from '../members/MemberName'
import { MemberSearchInput } from '../members/MemberSearchInput'
import { memberDisplayName } from '../members/useMemberRun'
import type { SectionProps } from '../sections'

const CANDIDATES_MAX = 25

/** Hands the community to another member, after the owner has proven that it is them. */
export function TransferOwnershipDialog({ communityId, onClose }: SectionProps & { onClose: () => void }) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const queryClient = useQueryClient()
  const me = useGatewayStore((state) => state.me)
  const [heir, setHeir] = useState<Member | null>(null)
  const [password, setPassword] = useState('')
  const [code, setCode] = useState('')
  // As long as the user's own record is missing, this is false and no code is asked for.
  const withCode = me?.twoFactorEnabled === true

  // Reached from the answer and from the store alike; both use the same toast id, so they refer to
  // one message.
  const tellOfTransfer = (member: Member) =>
    toast({
      id: 'cs-transferred',
      tone: 'success',
      title: t('advanced.transferred', { name: memberDisplayName(member) }),
    })

  // The event may arrive before the answer, or without it. This page may close with it, so nothing waits for the next
  // rendering.
  useEffect(() =>
    useGatewayStore.subscribe(({ communities }) => {
      // The effect has no dependency list, so it subscribes anew after each rendering. That way
      // the listener sees the heir chosen last and not the one of an earlier rendering.
      const ownerId = communities[communityId]?.ownerId
      // The listener runs at every change of the store, and most of them leave the owner as it is.
      if (ownerId === me?.id) return
      // If somebody else became the owner, or the community has left the store and ownerId is
      // undefined, the heir does not match: the dialog closes without a message of success.
      if (heir && heir.user.id === ownerId) tellOfTransfer(heir)
      onClose()
    }),
  )

  return (
    <AsyncConfirmDialog
      title={t('advanced.transferDialogTitle')}
      description={t('advanced.transferDialogDescription')}
      confirmLabel={heir ? t('advanced.transferConfirmTo', { name: memberDisplayName(heir) }) : t('advanced.transfer')}
      destructive
      size="md"
      canConfirm={heir !== null && password !== '' && (!withCode || code !== '')}
      onConfirm={async () => {
        // The button already requires an heir through canConfirm; this check narrows the type for
        // the lines below.
        if (!heir) return
        // The code is left out entirely, not sent blank, for an account without two-step
        // verification.
        const proof = withCode ? { password, code } : { password }
        // If the request fails, this throws, and the message of success below is not reached.
        await transferOwnership(queryClient, communityId, { userId: heir.user.id, ...proof })
        tellOfTransfer(heir)
      }}
      onClose={onClose}
    >
      <Banner tone="warning" icon="warning">
        {t('advanced.transferWarning')}
      </Banner>
      <HeirPicker communityId={communityId} heir={heir} onChoose={setHeir} />
      {/* Password managers would take the search for the name that belongs to the password. */}
      <input hidden readOnly autoComplete="username" value={me?.username ?? ''} />
      <Input
        type="password"
        autoComplete="current-password"
        label={t('advanced.password')}
        value={password}
        onChange={(event) => setPassword(event.target.value)}
      />
      {withCode && (
        <TwoStepCodeInput label={t('advanced.mfaCode')} help={t('advanced.mfaHelp')} value={code} onChange={setCode} />
      )}
    </AsyncConfirmDialog>
  )
}

interface HeirPickerProps extends SectionProps {
  /** Stays chosen while the search lists others. */
  heir: Member | null
  onChoose: (member: Member) => void
}

function HeirPicker({ communityId, heir, onChoose }: HeirPickerProps) {
  const { t } = useCommunitySettingsI18n()
  const [search, setSearch] = useState('')
  // The text is trimmed and cut before it is debounced, so outer spaces and anything typed beyond
  // the limit do not cause another search.
  const query = useCommunityMembers(communityId, useDebouncedValue(search.trim().slice(0, LIMITS.memberSearchLength)))
  const myId = useGatewayStore((state) => state.me?.id)
  return (
    <>
      <MemberSearchInput
        label={t('advanced.findMember')}
        placeholder={t('advanced.findMemberPlaceholder')}
        value={search}
        onChange={setSearch}
      />
      <div className="adm-heirs">
        <LoadedData query={query} rows={3} avatars>
          {({ pages: [first] }) => {
            // Just the first page is used; finding anybody else takes a narrower search. Filtering
            // comes before cutting, so the user and bots take up no places: of 30 members with 3
            // bots and the user, 26 remain and 25 are shown.
            const members = (first?.members ?? [])
              .filter(({ user }) => user.id !== myId && !user.bot)
              .slice(0, CANDIDATES_MAX)
            if (members.length === 0) return <p className="qv-t-sm qv-c-3">{t('advanced.noMembers')}</p>
            // The chosen id comes from an option made of these same members, so find has a match.
            // An heir whom the current search does not list leaves all options unselected but
            // remains chosen in the dialog.
            return (
              <RadioGroup
                label={t('advanced.newOwner')}
                value={heir?.user.id}
                onValueChange={(id) => onChoose(members.find(({ user }) => user.id === id)!)}
                options={members.map((member) => ({
                  value: member.user.id,
                  label: <MemberName member={member} size={32} />,
                }))}
              />
            )
          }}
        </LoadedData>
      </div>
    </>
  )
}
