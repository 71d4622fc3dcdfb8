// Stands in for the video site's player script in browsers that cannot reach the site: the same calls, states and delays, a
// clock in place of a film. Tests set `videoSiteSettings` before the page loads; `videoSite` lets them act as the
// viewer or cause faults. It shows no advertising, and automatic play may need a click, as on the site.
;(() => {
  const State = { unstarted: -1, ended: 0, playing: 1, paused: 2, buffering: 3, cued: 5 }
  const PLAYER_HOST = 'https://www.youtube-nocookie.com'
  const READY_MS = 200
  const NEAR_SECONDS = 10
  const CLICK_MS = 100

  const settings = {
    /** Films run this many times faster than the browser's clock. */
    speed: 1,
    lengthSeconds: 600,
    startMs: 300,
    nearSeekMs: 80,
    farSeekMs: 300,
    /** Whether films start only after a click. */
    needsClick: false,
    live: false,
    /** The number of an error that the video has. */
    error: null,
    ...globalThis.videoSiteSettings,
  }

  class Player {
    #events
    #state = State.unstarted
    #seconds
    #movedAt = performance.now()
    #volume = 100
    #isMuted = false
    #isReady = false
    #hasDataAt = 0
    #waiting
    #screen = document.createElement('button')

    constructor(elementId, { host, videoId, playerVars, events }) {
      if (host !== PLAYER_HOST) throw new Error(`Not the player's host: ${host}`)
      if (playerVars.origin !== location.origin) throw new Error(`Not this page's origin: ${playerVars.origin}`)
      this.#events = events
      this.#seconds = playerVars.start
      this.#screen.id = elementId
      this.#screen.dataset.video = videoId
      this.#screen.style.cssText = 'width:100%;height:100%;border:0;background:#123;color:#fff;font:24px monospace'
      this.#screen.onclick = () => this.#press()
      document.getElementById(elementId).replaceWith(this.#screen)
      setInterval(() => this.#draw(), 100)
      setTimeout(() => this.#open(), READY_MS)
      globalThis.videoSite = {
        settings,
        player: this,
        press: () => this.#press(),
        /** Like a click on the site's progress bar. */
        seek: (seconds) => {
          this.pauseVideo()
          setTimeout(() => globalThis.videoSite.letGo(seconds), CLICK_MS)
        },
        /** The film is paused while the button is down on the progress bar. */
        hold: () => this.pauseVideo(),
        letGo: (seconds) => {
          this.seekTo(seconds)
          this.playVideo()
        },
        /** No data arrives for this long, whatever is pressed. */
        stall: (seconds) => {
          this.#hasDataAt = performance.now() + seconds * 1000
          if (this.#state === State.playing) this.#buffer(0)
        },
        /** The film's position and the clock at one moment, for comparisons between browsers. */
        reading: () => ({
          state: this.#state,
          seconds: this.getCurrentTime(),
          at: performance.timeOrigin + performance.now(),
        }),
      }
    }

    playVideo() {
      if (settings.needsClick || this.#state === State.playing || this.#state === State.buffering) return
      if (this.#state === State.ended) this.#seconds = 0
      this.#buffer(settings.startMs)
    }

    pauseVideo() {
      if (this.#state === State.playing || this.#state === State.buffering) this.#enter(State.paused)
    }

    seekTo(seconds) {
      const distance = Math.abs(seconds - this.getCurrentTime())
      const wasPaused = this.#state === State.paused
      this.#seconds = Math.min(seconds, settings.lengthSeconds)
      this.#movedAt = performance.now()
      // Seeking starts a film that has not begun or is over.
      if (!wasPaused && !settings.needsClick)
        this.#buffer(distance < NEAR_SECONDS ? settings.nearSeekMs : settings.farSeekMs)
    }

    getCurrentTime() {
      const elapsed = this.#state === State.playing ? (performance.now() - this.#movedAt) / 1000 : 0
      return Math.min(settings.lengthSeconds, this.#seconds + elapsed * settings.speed)
    }

    getDuration = () => (this.#isReady && !settings.live ? settings.lengthSeconds : 0)
    getVideoData = () => ({ title: 'Deneme filmi', isLive: settings.live })
    getPlayerState = () => this.#state
    getVolume = () => this.#volume
    setVolume = (volume) => {
      this.#volume = volume
    }
    isMuted = () => this.#isMuted
    mute = () => {
      this.#isMuted = true
    }
    unMute = () => {
      this.#isMuted = false
    }

    /** The site's picture is itself a button for play and pause. */
    #press() {
      settings.needsClick = false
      if (this.#state === State.playing) this.pauseVideo()
      else this.playVideo()
    }

    #open() {
      if (settings.error !== null) return this.#events.onError({ target: this, data: settings.error })
      this.#isReady = true
      this.#enter(State.cued)
      this.#events.onReady({ target: this })
    }

    #buffer(ms) {
      this.#enter(State.buffering)
      const left = this.#hasDataAt - performance.now()
      this.#waiting = setTimeout(() => this.#enter(State.playing), Math.max(ms, left))
    }

    #enter(state) {
      clearTimeout(this.#waiting)
      this.#seconds = this.getCurrentTime()
      this.#movedAt = performance.now()
      if (state === this.#state) return
      this.#state = state
      setTimeout(() => this.#events.onStateChange({ target: this, data: state }))
    }

    #draw() {
      if (this.#state === State.playing && this.getCurrentTime() >= settings.lengthSeconds) this.#enter(State.ended)
      const name = Object.keys(State).find((key) => State[key] === this.#state)
      this.#screen.textContent = `${this.getCurrentTime().toFixed(1)} ${name}`
    }
  }

  globalThis.YT = { Player, PlayerState: State }
  // The site's script also calls back later.
  setTimeout(() => globalThis.onYouTubeIframeAPIReady(), 50)
})()
