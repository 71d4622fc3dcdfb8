/** How much the articles of the help centre help. */
import type { HelpVoteTally } from '@kelva/contract/staff/inboxes'

type Votes = Pick<HelpVoteTally, 'yes' | 'no'>

const total = ({ yes, no }: Votes) => yes + no
const shareOfNo = (votes: Votes) => votes.no / Math.max(1, total(votes))

/** Of a hundred readers who voted, how many were helped. */
export const helpfulPercent = (votes: Votes) => Math.round((100 * votes.yes) / Math.max(1, total(votes)))

/** The least helpful first; of equal ones that with more votes. */
export const byNeed = (a: Votes, b: Votes) => shareOfNo(b) - shareOfNo(a) || total(b) - total(a)
