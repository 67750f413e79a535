import { Component, type ComponentChildren } from 'preact'
import { reportError } from '../core/error-capture'

interface DrawGuardProps {
  readonly onFailed: () => void
  readonly children: ComponentChildren
}

/** Keeps a mistake in drawing one page or sheet from taking all others along. */
export class DrawGuard extends Component<DrawGuardProps, { readonly hasFailed: boolean }> {
  override componentDidCatch(thrown: unknown): void {
    reportError('framework', thrown)
    this.setState({ hasFailed: true })
    this.props.onFailed()
  }

  override render() {
    return this.state.hasFailed ? null : this.props.children
  }
}
