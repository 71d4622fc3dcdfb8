/** How much the articles of the help centre help. */
import type { HelpVoteTally } from '@kelva/contract/staff/inboxes'

type Votes = Pick<HelpVoteTally, 'yes' | 'no'>

const total = ({ yes, no }: Votes) => yes + no
const shareOfNo = (votes: Votes) => votes.no / Math.max(1, total(votes))

/** The share of voters whom the article helped, in per cent. */
export const helpfulPercent = (votes: Votes) => Math.round((100 * votes.yes) / Math.max(1, total(votes)))

/** The least helpful article first; of equal ones the one with more votes. */
export const byNeed = (a: Votes, b: Votes) => shareOfNo(b) - shareOfNo(a) || total(b) - total(a)
