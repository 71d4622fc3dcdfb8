/** Draws what the launcher says. */
import type { SplashBridge, SplashView } from '../splashView'

const bridge = (window as { kelvaSplash?: SplashBridge }).kelvaSplash

const element = (id: string) => document.getElementById(id)!

function renderSplash({ kind, title, detail = '', progress, actions }: SplashView) {
  document.documentElement.dataset.kind = kind
  element('title').textContent = title
  element('detail').textContent = detail
  element('detail').hidden = !detail

  const meter = element('meter')
  // 42.6 is shown as 43%, and a missing progress counts as 0.
  const percent = Math.round(progress ?? 0)
  // Compared with undefined, because a progress of 0 must still show the empty meter.
  meter.hidden = progress === undefined
  meter.setAttribute('aria-valuenow', String(percent))
  ;(meter.firstElementChild as HTMLElement).style.width = `${percent}%`

  // The old buttons go with their handlers, so only the actions of the present view can be
  // clicked.
  element('actions').replaceChildren(
    ...actions.map(({ id, label, primary }) => {
      const button = document.createElement('button')
      button.className = `qv-btn qv-btn--sm qv-btn--${primary ? 'primary' : 'secondary'}`
      button.textContent = label
      button.onclick = () => bridge?.action(id)
      return button
    }),
  )
}

// Comes last, since the host may send a view as soon as it hears that the page is ready.
bridge?.onState(renderSplash)
