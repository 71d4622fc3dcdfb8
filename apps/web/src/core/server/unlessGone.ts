import { ApiError } from './api'

/** Waits for a request that ends something. `goneCode` means that somebody else has just done that, which is fine. */
export async function unlessGone(request: Promise<unknown>, goneCode: string): Promise<void> {
  await request.catch((error) => {
    if (!(error instanceof ApiError && error.code === goneCode)) throw error
  })
}
