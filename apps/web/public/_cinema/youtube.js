// The video site's player, in a page of its own. The application that embeds the page drives it with window messages; the
// site's script never gets near the application. `youtubeFramePlayer.ts` is the other end.
;(() => {
  // Opened by itself on the application's own host, the page would give that script the viewer's session.
  if (parent === window) return

  const API_SCRIPT = 'https://www.youtube.com/iframe_api'
  const PLAYER_HOST = 'https://www.youtube-nocookie.com'
  const VIDEO_ID = /^[\w-]{11}$/
  const STATUS_MS = 250

  /** The window whose commands this page follows: the first one that named a video. */
  let application = null
  /** The video that waits for the site's script. */
  let pending = null
  let isApiReady = false
  /** Also true if a browser extension blocks the site. */
  let isSiteUnreachable = false
  let player = null
  let statusTimer

  const post = (type, fields) => {
    if (application) parent.postMessage({ ns: 'kelva-cinema-player', type, ...fields }, application)
  }

  const postStatus = () =>
    post('status', {
      state: player.getPlayerState(),
      time: player.getCurrentTime() || 0,
      duration: player.getDuration() || 0,
    })

  const postMeta = () => {
    const { title = '', isLive = false } = player.getVideoData?.() ?? {}
    post('meta', { duration: player.getDuration() || 0, title, live: Boolean(isLive) })
  }

  const postUnreachable = () => post('error', { code: 0 })

  const createPlayer = ({ videoId, start }) => {
    player = new YT.Player('player', {
      host: PLAYER_HOST,
      videoId,
      width: '100%',
      height: '100%',
      playerVars: { controls: 1, playsinline: 1, rel: 0, enablejsapi: 1, origin: location.origin, start },
      events: {
        onReady: () => {
          postMeta()
          postStatus()
          clearInterval(statusTimer)
          statusTimer = setInterval(postStatus, STATUS_MS)
        },
        onStateChange: () => {
          postStatus()
          postMeta()
        },
        onError: ({ data }) => post('error', { code: data || 0 }),
      },
    })
  }

  const load = ({ videoId, startSeconds }) => {
    // One video a page: another one comes with another page.
    if (player) return
    const video = { videoId, start: Math.max(0, Math.floor(startSeconds) || 0) }
    if (isApiReady) createPlayer(video)
    else pending = video
    if (isSiteUnreachable) postUnreachable()
  }

  const commands = {
    play: () => player.playVideo(),
    pause: () => player.pauseVideo(),
    seek: ({ seconds }) => {
      if (typeof seconds === 'number' && seconds >= 0) player.seekTo(seconds, true)
    },
    volume: ({ value }) => {
      if (typeof value === 'number') player.setVolume(Math.min(100, Math.max(0, Math.round(value))))
    },
    mute: ({ muted }) => (muted ? player.mute() : player.unMute()),
  }

  addEventListener('message', ({ source, origin, data }) => {
    if (source !== parent || data?.ns !== 'kelva-cinema' || typeof data.type !== 'string') return
    if (data.type === 'load' && VIDEO_ID.test(data.videoId)) application ??= origin
    if (origin !== application) return
    if (data.type === 'load') {
      if (VIDEO_ID.test(data.videoId)) load(data)
      return
    }
    // The player has its functions only once the site's frame has loaded.
    if (!player?.playVideo) return
    if (Object.hasOwn(commands, data.type)) commands[data.type](data)
    postStatus()
  })

  window.onYouTubeIframeAPIReady = () => {
    isApiReady = true
    post('api')
    if (pending) createPlayer(pending)
  }

  const script = document.createElement('script')
  script.src = API_SCRIPT
  script.onerror = () => {
    isSiteUnreachable = true
    postUnreachable()
  }
  document.head.append(script)
})()
