import type { MatchProposal } from '@kelva/contract/arena'
import { Badge, Button, Icon, Modal } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { localeTag, useNow } from '../../../core/texts/format'
import { arenaKeys, queueApi } from '../api'
import { useArenaText } from '../arenaText'
import { setAcceptedHere } from '../leadingTab'
import { useArenaAction } from '../refusals'
import { formatMatchDuration } from '../rules'
import { ProposedTeam } from './ProposedTeam'
import './match.css'

const CLOCK_MS = 250

interface MatchModalProps {
  proposal: MatchProposal
  /** Called only if no outcome ever arrives; otherwise the server's event closes the dialog. */
  onGiveUp?: () => void
}

/** The ready check: a team was found, and everybody has a few seconds to say yes. */
export function MatchModal({ proposal, onGiveUp }: MatchModalProps) {
  const { t, mode } = useArenaText()
  const { id, accepted, total, avgTrust } = proposal
  const { isBusy, answer } = useAnswer(id)
  const isOpen = proposal.myResponse === 'PENDING'
  return (
    <Modal
      open
      unasked
      hideTitle
      size="xl"
      title={t('match.title')}
      dismissable={Boolean(onGiveUp)}
      onOpenChange={onGiveUp}
      className="arena-match"
      footer={
        <>
          <p className="arena-match-rule">{t('match.rule')}</p>
          <span className="qv-sr" aria-live="polite">
            {t('match.accepted', { accepted, total })}
          </span>
          <Button size="lg" variant="ghost" disabled={isBusy || !isOpen} onClick={() => answer(false)}>
            {t('match.decline')}
          </Button>
          <Button size="lg" icon="check" disabled={isBusy || !isOpen} onClick={() => answer(true)}>
            {isOpen ? <AcceptText expiresAt={proposal.expiresAt} /> : t('match.waiting', { accepted, total })}
          </Button>
        </>
      }
    >
      <p className="arena-match-meta">
        {t('match.meta', {
          game: proposal.gameName,
          mode: mode(proposal.mode),
          seconds: proposal.foundInSeconds,
        })}
      </p>
      <div className="arena-match-head">
        <strong aria-hidden="true">{t('match.title')}</strong>
        {avgTrust !== null && (
          <Badge tone="success" icon="shield">
            {t('match.avgTrust', { score: avgTrust })}
          </Badge>
        )}
      </div>
      <Lead traits={proposal.traits} />
      <ProposedTeam members={proposal.members} />
      <p className="arena-match-room">
        <Icon name="voice-channel" size={18} />
        {t('match.roomLine')}
      </p>
    </Modal>
  )
}

function useAnswer(proposalId: string) {
  const queryClient = useQueryClient()
  const { isBusy, run } = useArenaAction()
  const answer = (accept: boolean) => {
    // Before the request: the team may be complete before its answer is here.
    setAcceptedHere(accept)
    // Read again also after a failure, which may mean that the proposal is over.
    const readQueue = () => queryClient.invalidateQueries({ queryKey: arenaKeys.queue })
    void run(() => queueApi.answerProposal(proposalId, accept).finally(readQueue))
  }
  return { isBusy, answer }
}

/** The clock runs in here alone. */
function AcceptText({ expiresAt }: { expiresAt: string }) {
  const { t } = useArenaText()
  const left = Date.parse(expiresAt) - useNow(CLOCK_MS)
  // A second that has begun still counts.
  return t('match.accept', { time: formatMatchDuration(Math.ceil(left / 1000) * 1000) })
}

function Lead({ traits }: Pick<MatchProposal, 'traits'>) {
  const { t, lang } = useArenaText()
  const shared = [
    traits.mic && t('match.traitMic'),
    traits.turkish && t('match.traitTurkish'),
    traits.trust80 && t('match.traitTrust'),
  ].filter((trait) => trait !== false)
  const list = new Intl.ListFormat(localeTag(lang), { type: 'conjunction' }).format(shared)
  return <p className="arena-match-lead">{shared.length > 0 ? t('match.everyone', { list }) : t('match.lead')}</p>
}
