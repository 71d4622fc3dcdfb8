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

const FOLLOW_MS = 200

export function createPeer(): RTCPeerConnection {
  const peer = new RTCPeerConnection({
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
  followBrowser(peer)
  return peer
}

/** Browsers may find a better network path later and close the first one, which the library would keep using. */
function followBrowser(peer: RTCPeerConnection) {
  const timer = setInterval(() => {
    if (peer.connectionState === 'closed') clearInterval(timer)
    for (const { connection } of peer.iceTransports) {
      const former = connection.nominated
      const chosen = connection.checkList.find((pair) => pair.nominated && pair !== former)
      if (!former || !chosen) continue
      former.nominated = false
      connection.nominated = chosen
    }
  }, FOLLOW_MS)
  timer.unref()
}

/** The offer with only the closed lines marked as closed: Firefox gives new lines no port of their own. */
export const readOffer = (sdp: string): string =>
  sdp
    .split(/^(?=m=)/m)
    .map((line) => (line.includes('a=bundle-only') ? line.replace(/^(m=\w+) 0 /, '$1 9 ') : line))
    .join('')

/**
 * The description to send, with what the library leaves out. It would close idle lines, and browsers would drop them,
 * so they stay open unless the browser's offer closes them. Without `ice-lite`, Firefox would wait for this side to
 * choose the network path.
 */
export function openDescription(peer: RTCPeerConnection, offer = ''): string {
  const isClosed = Array.from(offer.matchAll(/^m=\w+ (\d+) /gm), ([, port]) => port === '0')
  const [group] = /^a=group:BUNDLE.*$/m.exec(offer) ?? []
  let line = 0
  return (peer.localDescription?.sdp ?? '')
    .replace(/^m=(\w+) (\d+) /gm, (_, kind: string, port: string) => {
      const shown = isClosed[line] ? '0' : port === '0' ? '9' : port
      line += 1
      return `m=${kind} ${shown} `
    })
    .replace(/^a=group:BUNDLE.*$/m, (own) => group ?? own)
    .replace(/^t=.*$/m, '$&\r\na=ice-lite')
}
