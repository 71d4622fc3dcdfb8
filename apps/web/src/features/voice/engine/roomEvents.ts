/** Handles the events of a media room, except those of the connection itself. */

import { parseParticipantIdentity } from '@kelva/contract/voice'
import { type RemoteTrackPublication, type Room, RoomEvent, Track } from 'livekit-client'
import { mediaErrorKind } from '../../../core/voice/devices'
import { emitVoiceNotice } from '../../../core/voice/notices'
import { patchVoiceSession } from '../../../core/voice/session'
import { isKeptSilent, mixOf } from './mediaRoom'
import type { VoiceEngine } from './parts'
import { WATCH_TOPIC } from './watching'

export function followRoom(engine: VoiceEngine, room: Room): void {
  const { microphone, remoteAudio, video } = engine
  const updateBlocked = () => {
    if (engine.room === room && !engine.usesNativeVoice) patchVoiceSession({ audioBlocked: isKeptSilent(room) })
  }

  room
    .on(RoomEvent.ParticipantConnected, (participant) => {
      remoteAudio.syncParticipant(participant)
      remoteAudio.applyVolumes(userIdOf(participant.identity))
      remoteAudio.peerCue('peer-join', participant)
    })
    // Messages sent earlier would not reach them.
    .on(RoomEvent.ParticipantActive, (participant) => video.announceWatch(participant.identity))
    .on(RoomEvent.ParticipantDisconnected, (participant) => {
      remoteAudio.dropParticipant(participant.identity)
      remoteAudio.peerCue('peer-leave', participant)
    })
    .on(RoomEvent.TrackSubscribed, (track, publication, participant) => {
      const userId = userIdOf(participant.identity)
      remoteAudio.attach(track, participant)
      if (publication.source === Track.Source.ScreenShare) video.applyStreamPrefs(userId)
      remoteAudio.syncParticipant(participant)
      remoteAudio.applyVolumes(userId)
    })
    .on(RoomEvent.TrackUnsubscribed, (track, _publication, participant) => {
      remoteAudio.detach(track)
      remoteAudio.syncParticipant(participant)
    })
    .on(RoomEvent.TrackPublished, (publication, participant) => {
      if (engine.usesNativeVoice) subscribeToPictures([publication])
      remoteAudio.syncParticipant(participant)
    })
    .on(RoomEvent.TrackUnpublished, (_publication, participant) => remoteAudio.syncParticipant(participant))
    .on(RoomEvent.TrackMuted, (_publication, participant) => remoteAudio.syncParticipant(participant))
    .on(RoomEvent.TrackUnmuted, (_publication, participant) => remoteAudio.syncParticipant(participant))
    .on(RoomEvent.LocalTrackPublished, (_publication, participant) => remoteAudio.syncParticipant(participant))
    .on(RoomEvent.LocalTrackUnpublished, (publication, participant) => {
      video.localTrackUnpublished(publication)
      remoteAudio.syncParticipant(participant)
    })
    .on(RoomEvent.ActiveSpeakersChanged, (speakers) => {
      // The media client still lists people who left in the middle of a word.
      const present = speakers.filter(({ identity, isLocal }) => isLocal || room.remoteParticipants.has(identity))
      microphone.setActiveSpeakers(present.map(({ identity }) => userIdOf(identity)))
    })
    .on(RoomEvent.DataReceived, (payload, participant, _kind, topic) => {
      if (topic === WATCH_TOPIC && participant) video.receiveWatch(payload, participant)
    })
    .on(RoomEvent.AudioPlaybackStatusChanged, () => {
      updateBlocked()
      mixOf(room)?.addEventListener('statechange', updateBlocked)
    })
    .on(RoomEvent.MediaDevicesError, (error, kind) => {
      // Errors of cameras and screens are reported where these are switched on; cancelling the choice is no error.
      if (kind !== 'audioinput') return
      emitVoiceNotice({ kind: mediaErrorKind(error) === 'denied' ? 'mic-denied' : 'mic-unavailable' })
    })
    .on(RoomEvent.EncryptionError, () => emitVoiceNotice({ kind: 'e2ee-error' }))
}

/** While the phone's own connection carries the voice, the page receives cameras and screens only. */
export function subscribeToPictures(publications: Iterable<RemoteTrackPublication>): void {
  for (const publication of publications) publication.setSubscribed(publication.kind === Track.Kind.Video)
}

const userIdOf = (identity: string) => parseParticipantIdentity(identity).userId
