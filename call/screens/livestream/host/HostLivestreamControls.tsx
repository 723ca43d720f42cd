/*
 * Lays out the host's bottom bar, with the button that starts and ends the livestream on one side
 * and the media controls on the other. Props not named here belong to that button and are handed
 * on whole, while `onLayout` stays on the bar, so that its holder learns the height.
 */
import { View, type ViewProps } from 'react-native';
import { createStyles } from '../../../providers/theme/createStyles';
import type { Piece } from '../../shared/piece';
import { AT_END, AT_START, barAt } from '../barStyles';
import {
  HostStartStreamButton as DefaultStartButton,
  type HostStartStreamButtonProps,
} from './HostStartStreamButton';
import { LivestreamMediaControls as DefaultMediaControls } from './mediaControls';

export interface HostLivestreamControlsProps extends HostStartStreamButtonProps, Pick<ViewProps, 'onLayout'> {
  HostStartStreamButton?: Piece<HostStartStreamButtonProps>;
  LivestreamMediaControls?: Piece;
}

/** The host's bottom bar. */
export function HostLivestreamControls({
  HostStartStreamButton = DefaultStartButton,
  LivestreamMediaControls = DefaultMediaControls,
  onLayout,
  ...startButton
}: HostLivestreamControlsProps) {
  const styles = useStyles();
  return (
    <View onLayout={onLayout} style={styles.container}>
      <View style={styles.left}>{HostStartStreamButton && <HostStartStreamButton {...startButton} />}</View>
      <View style={styles.right}>{LivestreamMediaControls && <LivestreamMediaControls />}</View>
    </View>
  );
}

/**
 * Both halves are drawn even if their piece is null, so the remaining one keeps its side and its
 * width.
 */
const useStyles = createStyles((theme) => {
  const slot = theme.hostLivestreamControls;
  return {
    container: { ...barAt('bottom', theme), ...slot.container },
    left: { ...AT_START, ...slot.leftElement },
    right: { ...AT_END, ...slot.rightElement },
  };
});
