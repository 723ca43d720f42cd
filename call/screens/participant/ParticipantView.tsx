/*
 * Puts one participant's tile together from replaceable pieces: reaction, video, label and network
 * indicator. The participant goes unchanged to each piece, and the track type to the video and the
 * label, so one person can have a camera tile and a screen tile side by side. The video fallback
 * is not drawn here but passed on to the renderer, which decides when it shows. The tile itself
 * adds the frame, the speaking highlight and the footer.
 */
import { memo } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { createStyles } from '../../providers/theme/createStyles';
import type { Piece } from '../shared/piece';
import { ParticipantLabel as DefaultLabel, type ParticipantLabelProps } from './ParticipantLabel';
import {
  ParticipantNetworkQualityIndicator as DefaultIndicator,
  type ParticipantNetworkQualityIndicatorProps,
} from './ParticipantNetworkQualityIndicator';
import { ParticipantReaction as DefaultReaction, type ParticipantReactionProps } from './ParticipantReaction';
import { ParticipantVideoFallback as DefaultFallback } from './ParticipantVideoFallback';
import { VideoRenderer as DefaultRenderer, type VideoRendererProps } from './VideoRenderer';

/** What every layout hands on to its tiles unchanged. */
export interface TileOptions
  extends Pick<VideoRendererProps, 'mirror' | 'ParticipantVideoFallback'>,
    Pick<ParticipantReactionProps, 'supportedReactions'> {
  /**
   * For this piece and those below, leaving the prop out gives the default, because parameter
   * defaults apply to undefined alone. Passing null takes the piece off the tile.
   */
  ParticipantLabel?: Piece<ParticipantLabelProps>;
  ParticipantNetworkQualityIndicator?: Piece<ParticipantNetworkQualityIndicatorProps>;
  ParticipantReaction?: Piece<ParticipantReactionProps>;
  VideoRenderer?: Piece<VideoRendererProps>;
}

export interface ParticipantViewProps extends TileOptions, VideoRendererProps {
  /** Give one that keeps its identity, or the tile redraws with its owner. */
  style?: StyleProp<ViewStyle>;
}

/** One participant's tile. It redraws only when one of its inputs changes. */
export const ParticipantView = memo(function ParticipantView({
  isVisible = true,
  mirror,
  objectFit,
  participant,
  ParticipantLabel = DefaultLabel,
  ParticipantNetworkQualityIndicator = DefaultIndicator,
  ParticipantReaction = DefaultReaction,
  ParticipantVideoFallback = DefaultFallback,
  style,
  supportedReactions,
  trackType = 'videoTrack',
  VideoRenderer = DefaultRenderer,
  videoZOrder = 0,
}: ParticipantViewProps) {
  const styles = useStyles();
  // Speaking changes the border for a camera tile but not for a shared screen, while the test id
  // reports it for both. The highlight comes last in the style list, so it wins over a border
  // colour in the style prop.
  const { isSpeaking, userId } = participant;
  return (
    <View
      style={[styles.container, style, isSpeaking && trackType !== 'screenShareTrack' && styles.highlighted]}
      testID={`participant-${userId}${isSpeaking ? '-is-speaking' : '-is-not-speaking'}`}
    >
      {ParticipantReaction && (
        <ParticipantReaction participant={participant} supportedReactions={supportedReactions} />
      )}
      {VideoRenderer && (
        <VideoRenderer
          isVisible={isVisible}
          mirror={mirror}
          objectFit={objectFit}
          participant={participant}
          ParticipantVideoFallback={ParticipantVideoFallback}
          trackType={trackType}
          videoZOrder={videoZOrder}
        />
      )}
      <View style={[styles.footer, !ParticipantLabel && styles.footerWithoutLabel]}>
        {ParticipantLabel && <ParticipantLabel participant={participant} trackType={trackType} />}
        {ParticipantNetworkQualityIndicator && (
          <ParticipantNetworkQualityIndicator participant={participant} />
        )}
      </View>
    </View>
  );
});
ParticipantView.displayName = 'ParticipantView';

/**
 * The border has its width even while transparent, so highlighting changes a colour and does not
 * shift the content. Theme slots are spread last and override the defaults. Without a label the
 * indicator would be the sole child under space-between and stand at the start, hence
 * footerWithoutLabel.
 */
const useStyles = createStyles(({ colors, participantView, variants }) => ({
  container: {
    borderColor: 'transparent',
    borderRadius: variants.borderRadiusSizes.md,
    borderWidth: 2,
    justifyContent: 'flex-end',
    overflow: 'hidden',
    ...participantView.container,
  },
  highlighted: { borderColor: colors.buttonPrimary, ...participantView.highlightedContainer },
  footer: {
    alignItems: 'center',
    flexDirection: 'row',
    justifyContent: 'space-between',
    ...participantView.footerContainer,
  },
  footerWithoutLabel: { justifyContent: 'flex-end' },
}));
