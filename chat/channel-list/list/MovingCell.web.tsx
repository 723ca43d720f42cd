import { Component, createRef } from 'react';
import { type CellRendererProps, View } from 'react-native';
import { useUnseen } from '../../../platform';

type Props = Partial<CellRendererProps<unknown>>;

const SLIDE = { duration: 250, easing: 'cubic-bezier(0.2, 0, 0, 1)' };

/**
 * The animation library would measure every cell at each draw; this measures only one whose index changed. Only a class
 * can do so before the move.
 */
class SlidingView extends Component<Props> {
  private readonly view = createRef<View & HTMLElement>();
  private slide?: Animation;

  override getSnapshotBeforeUpdate({ index }: Props) {
    if (index === this.props.index || matchMedia('(prefers-reduced-motion: reduce)').matches) return null;
    return this.view.current?.getBoundingClientRect().top ?? null;
  }

  override componentDidUpdate(_props: Props, _state: unknown, topBefore: number | null) {
    const element = this.view.current;
    if (topBefore === null || !element) return;
    this.slide?.cancel();
    const distance = topBefore - element.getBoundingClientRect().top;
    const zIndex = distance > 0 ? 1 : 0;
    const from = { transform: `translateY(${distance}px)`, zIndex };
    this.slide = element.animate([from, { transform: 'none', zIndex }], SLIDE);
  }

  override render() {
    const { children, onLayout, style } = this.props;
    return (
      <View onLayout={onLayout} ref={this.view} style={style}>
        {children}
      </View>
    );
  }
}

/** A cell that slides to its new place when the order of the list changes. */
export function MovingCell(props: Props) {
  const pointerEvents = useUnseen(props.index) ? 'none' : 'auto';
  return <SlidingView {...props} style={[props.style, { pointerEvents }]} />;
}
