import { Component, type ReactNode } from 'react'
import { reportError } from '../server/monitoring'

/** One fault may show in many places, and again whenever they are drawn anew. */
const reported = new Set<string>()

interface ErrorBoundaryProps {
  /** With another value the children are tried again. */
  drawnFrom: unknown
  /** Stands in the place of what could not be drawn. */
  instead: ReactNode
  children?: ReactNode
}

/** Keeps what cannot be drawn, because of an impossible date for example, from taking everything around it away. */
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
