/** What the panels need to know about the film file that the viewer has picked. */
import type { Snowflake } from '@kelva/contract/records'
import { type LocalFileState, useLocalFileStore } from '../files/localFileStore'
import { useSalonStore } from '../salonStore'

const NO_FILE: LocalFileState = { kind: 'none' }

export const useFilmFile = (salonId: Snowflake | undefined): LocalFileState =>
  useLocalFileStore((state) => (state.salonId === salonId ? state.file : NO_FILE))

/** Whether this person still needs the same film as the owner. */
export function useNeedsOwnFile(): boolean {
  const salon = useSalonStore((state) => state.salon)
  const isOwner = useSalonStore((state) => state.me.owner)
  const isMismatch = useSalonStore(({ me, members }) =>
    members.some(({ user, readyState }) => user.id === me.id && readyState === 'mismatch'),
  )
  const hasFile = useFilmFile(salon?.id).kind === 'ready'
  return salon?.sourceType === 'local_file' && !isOwner && (!hasFile || isMismatch)
}
