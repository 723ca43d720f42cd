import { Component, type PropsWithChildren } from 'react';
import { BrokenPage } from './screens/StatusPages';

/** Without it a view that fails takes the whole app along, and from an iPhone's home screen no page can be reloaded. */
export class Safeguard extends Component<PropsWithChildren, { hasFailed: boolean }> {
  static getDerivedStateFromError = () => ({ hasFailed: true });
  override state = { hasFailed: false };

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return <BrokenPage onRetry={() => this.setState({ hasFailed: false })} />;
  }
}
