/** The user's ratings of their teammates before they are sent. */

import type { RatingForm, TeammateRating } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'
import type { SessionRatings } from '../room/api'

export const MAX_TAGS = 3

/** Only what the user has touched; the form says the rest. */
export interface RatingDraft {
  answers: Readonly<Record<Snowflake, TeammateRating>>
  createSquad?: boolean
}

export const EMPTY_DRAFT: RatingDraft = { answers: {} }

/** Half-made ratings by session, so that a dialog closed by mistake has lost nothing. */
export const useRatingDrafts = create<Readonly<Record<Snowflake, RatingDraft>>>()(() => ({}))

export const changeDraft = (sessionId: Snowflake, change: (draft: RatingDraft) => RatingDraft): void =>
  useRatingDrafts.setState((drafts) => ({ [sessionId]: change(drafts[sessionId] ?? EMPTY_DRAFT) }))

export const forgetDraft = (sessionId: Snowflake): void => useRatingDrafts.setState({ [sessionId]: EMPTY_DRAFT })
onAccountChange(() => useRatingDrafts.setState({}, true))

/** A first or another answer, which begins without tags and reasons. */
export const answered = (rematch: boolean): TeammateRating => ({ rematch, tagCodes: [], reasonCodes: [] })

const toggled = (codes: readonly string[], code: string) =>
  codes.includes(code) ? codes.filter((other) => other !== code) : [...codes, code]

export function toggleTag(rating: TeammateRating, code: string): TeammateRating {
  const tagCodes = toggled(rating.tagCodes, code)
  return tagCodes.length > MAX_TAGS ? rating : { ...rating, tagCodes }
}

export const toggleReason = (rating: TeammateRating, code: string): TeammateRating => ({
  ...rating,
  reasonCodes: toggled(rating.reasonCodes, code),
})

/**
 * The present ratings: the user's changes on top of what the server has. So a form that is read again undoes nothing,
 * and a closed one shows what counts.
 */
export function currentRatings(form: RatingForm, draft: RatingDraft): SessionRatings {
  const touched = form.open ? draft : EMPTY_DRAFT
  const ratings = form.members.flatMap(({ user, mine }) => {
    const rating = touched.answers[user.id] ?? mine
    if (!rating) return []
    const { rematch, tagCodes, reasonCodes } = rating
    return { userId: user.id, rematch, tagCodes: rematch ? tagCodes : [], reasonCodes: rematch ? [] : reasonCodes }
  })
  return { ratings, createSquad: touched.createSquad ?? form.createSquad }
}

/** Whether there is an answer, and a reason for every refusal. */
export const canSend = ({ ratings }: SessionRatings): boolean =>
  ratings.length > 0 && ratings.every(({ rematch, reasonCodes }) => rematch || reasonCodes.length > 0)
