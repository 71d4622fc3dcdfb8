/** What the two peer connections of a participant have in common: codecs, header extensions and how they are reached. */
import {
  RTCPeerConnection,
  RTCRtpCodecParameters,
  useAudioLevelIndication,
  useNACK,
  usePLI,
  useREMB,
  useRepairedRtpStreamId,
  useSdesMid,
  useSdesRTPStreamId,
} from 'werift'

export function createPeer(): RTCPeerConnection {
  return new RTCPeerConnection({
    codecs: {
      audio: [new RTCRtpCodecParameters({ mimeType: 'audio/opus', clockRate: 48_000, channels: 2 })],
      video: [
        new RTCRtpCodecParameters({
          mimeType: 'video/VP8',
          clockRate: 90_000,
          rtcpFeedback: [useNACK(), usePLI(), useREMB()],
        }),
      ],
    },
    headerExtensions: {
      audio: [useSdesMid(), useAudioLevelIndication()],
      video: [useSdesMid(), useSdesRTPStreamId(), useRepairedRtpStreamId()],
    },
    bundlePolicy: 'max-bundle',
    // The browser looks for the way; this side only answers. Nobody outside is asked for addresses.
    iceLite: true,
    iceServers: [],
    iceUseIpv6: false,
    iceAdditionalHostAddresses: ['127.0.0.1'],
  })
}

/** The description to send: lines that rest are kept open, where the library would close them and browsers drop them. */
export const openDescription = (peer: RTCPeerConnection): string =>
  (peer.localDescription?.sdp ?? '').replace(/^m=(audio|video) 0 /gm, 'm=$1 9 ')
