import { Component, type ReactNode } from 'react'
import { reportError } from '../server/monitoring'

/** The same fault may occur in many places and at every rendering, but is reported once. */
const reported = new Set<string>()

interface ErrorBoundaryProps {
  /** When this changes, the children are rendered again. */
  drawnFrom: unknown
  /** Shown instead of the part that could not be rendered. */
  instead: ReactNode
  children?: ReactNode
}

/** Contains an error of rendering, as from an impossible date, so that everything around it stays. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { drawnFrom: unknown; hasFailed: boolean }> {
  override state = { drawnFrom: this.props.drawnFrom, hasFailed: false }

  static getDerivedStateFromProps({ drawnFrom }: ErrorBoundaryProps, state: { drawnFrom: unknown }) {
    return drawnFrom === state.drawnFrom ? null : { drawnFrom, hasFailed: false }
  }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override componentDidCatch(error: unknown) {
    if (reported.has(String(error))) return
    reported.add(String(error))
    reportError(error)
  }

  override render() {
    return this.state.hasFailed ? this.props.instead : this.props.children
  }
}
