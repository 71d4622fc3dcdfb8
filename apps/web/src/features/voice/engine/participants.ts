/** People in a media room. One person may have two connections: the phone's own, and the page's for the pictures. */

import type { Snowflake } from '@kelva/contract/records'
import { companionIdentity } from '@kelva/contract/voice'
import { type Participant, RemoteTrackPublication, type Room, type Track, type TrackPublication } from 'livekit-client'

export function participantsOf(room: Room, userId: Snowflake): Participant[] {
  return [userId, companionIdentity(userId)].flatMap((identity) => room.getParticipantByIdentity(identity) ?? [])
}

export function publicationOf(room: Room, userId: Snowflake, source: Track.Source): TrackPublication | undefined {
  for (const participant of participantsOf(room, userId)) {
    const publication = participant.getTrackPublication(source)
    if (publication) return publication
  }
}

/** The publication whose quality can be chosen. */
export function remotePublicationOf(
  room: Room,
  userId: Snowflake,
  source: Track.Source,
): RemoteTrackPublication | undefined {
  const publication = publicationOf(room, userId, source)
  return publication instanceof RemoteTrackPublication ? publication : undefined
}
