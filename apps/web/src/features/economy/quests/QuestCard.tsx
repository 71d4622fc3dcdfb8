/*
 * Draws one quest as a list row that ends in a single next step. questAction derives that step
 * from the quest's data alone, and useQuestSteps supplies the handlers that report it to the
 * server. A finished step replaces the quest in the query cache, so the new state arrives here as
 * a prop and QuestStep draws another branch.
 */
import { textIn } from '@kelva/contract/localizedText'
import type { Quest } from '@kelva/contract/market'
import { Badge, Button, Icon, Meter } from '@kelva/ui'
import { recordRow } from '../../../shell/parts/recordRow'
import { useMarketText } from '../useMarketText'
import { ZelReward } from '../ZelReward'
import { questAction } from './questAction'
import { useQuestSteps } from './useQuestSteps'
import '@kelva/ui/components/Card/Card.css'
import './quests.css'

/** A quest with its reward, the user's progress and the next step. */
export const QuestCard = recordRow(function QuestCard({ quest }: { quest: Quest }) {
  const { t, lang, n, date } = useMarketText()
  const { sponsorName, progress, goalValue, perUserLimit } = quest
  const description = textIn(quest.description, lang)
  // The meter and its text both use a goal of at least 1, so a goal of 0 with no progress reads as
  // 0 of 1 and the scale never has zero length.
  return (
    <li className="qv-card eco-quest">
      <div className="eco-quest-head">
        <h3 className="qv-t-h3">{textIn(quest.title, lang)}</h3>
        <ZelReward amount={quest.rewardZel} />
      </div>
      {quest.source === 'SPONSOR' && (
        <Badge>{sponsorName ? t('quests.sponsoredBy', { name: sponsorName }) : t('quests.sponsored')}</Badge>
      )}
      {description && <p className="qv-t-sm qv-c-2">{description}</p>}
      <Meter
        kind="progress"
        label={t(`quests.goal.${quest.goalType}`)}
        value={progress}
        max={Math.max(1, goalValue)}
        valueText={t('quests.progress', { value: n(progress), max: n(Math.max(1, goalValue)) })}
      />
      <div className="eco-quest-foot">
        <div className="eco-quest-terms qv-t-caption qv-c-3">
          {quest.endsAt && <span>{t('until', { date: date(quest.endsAt) })}</span>}
          {perUserLimit > 1 && <span>{t('quests.claims', { value: n(quest.claims), max: n(perUserLimit) })}</span>}
        </div>
        <QuestStep quest={quest} />
      </div>
    </li>
  )
}, 'li')

function QuestStep({ quest }: { quest: Quest }) {
  const { t } = useMarketText()
  const { isBusy, claim, visit, comeBack } = useQuestSteps(quest.id)
  // Worked out anew on each render and not kept in state, so the step cannot drift from the
  // quest's data.
  const action = questAction(quest)
  // Each step has its own key, so that the list notices a finished one and moves the focus on.
  switch (action.kind) {
    case 'claim':
      return (
        <Button key="claim" size="sm" loading={isBusy} onClick={claim}>
          {t('quests.claim')}
        </Button>
      )
    case 'visit':
      // A real link, so the browser opens the page at once while visit reports it alongside. The
      // rel value keeps the opened page from reaching this window and from learning which address
      // it was opened from.
      return (
        <a
          className="qv-btn qv-btn--primary qv-btn--sm"
          href={action.address}
          target="_blank"
          rel="noopener noreferrer sponsored"
          onClick={() => void visit()}
          // The middle mouse button opens it, too.
          onAuxClick={(event) => event.button === 1 && void visit()}
        >
          {t('quests.visit')}
          <Icon name="external" size={16} />
        </a>
      )
    case 'return':
      return (
        <Button key="return" variant="secondary" size="sm" loading={isBusy} onClick={comeBack}>
          {t('quests.back')}
        </Button>
      )
    // A finished quest ends up here as well, with the reason "limit". A reason that has no text of
    // its own gets the general one, so the button never shows a bare text key.
    case 'blocked':
      return (
        <Button key="blocked" variant="secondary" size="sm" disabled>
          {t(`quests.blocked.${action.reason}`, { defaultValue: t('blocked.risk') })}
        </Button>
      )
  }
}
