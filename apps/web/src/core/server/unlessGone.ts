import { ApiError } from './api'

/** Ends what somebody else may have ended a moment ago: the answer `goneCode` then means that all is as it should be. */
export async function unlessGone(request: Promise<unknown>, goneCode: string): Promise<void> {
  await request.catch((error) => {
    if (!(error instanceof ApiError && error.code === goneCode)) throw error
  })
}
