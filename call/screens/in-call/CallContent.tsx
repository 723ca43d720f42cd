/*
 * Decides what a joined call looks like at the moment: which layout fills the space, whether a
 * tile floats above it and whether the controls are shown. The remote participants are first
 * reduced to a small summary, and the floating tile and the grid both take their choice of picture
 * from it, so that the two stay complementary. Pressing the floating tile swaps the two pictures
 * while there is just one other participant. Picture-in-picture drops the floating tile and the
 * controls, and is left again once the call is over.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { type Call, type CallParticipant, videoLoggerSystem } from '../../../clients/call';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useCall } from '../../providers/bindings/contexts';
import { CallKitNativeModule } from '../../providers/CallKitNativeModule';
import { useIsInPiPMode } from '../../providers/pip/pipState';
import { useAutoEnterPiPEffect } from '../../providers/pip/useAutoEnterPiPEffect';
import { createStyles } from '../../providers/theme/createStyles';
import { Z_INDEX } from '../../providers/theme/stacking';
import { type CallControlsProps, CallControls as DefaultControls } from '../controls/bars';
import {
  FloatingParticipantView as DefaultFloatingView,
  type FloatingParticipantViewProps,
} from '../floating/FloatingParticipantView';
import { CallParticipantsGrid, type CallParticipantsGridProps } from '../layouts/CallParticipantsGrid';
import { CallParticipantsSpotlight } from '../layouts/CallParticipantsSpotlight';
import { ParticipantReaction, type ParticipantReactionProps } from '../participant/ParticipantReaction';
import { ScreenShareOverlay as DefaultOverlay } from '../participant/ScreenShareOverlay';
import { COVER, clearOfInsets, common } from '../shared/layout';
import { onCallOver } from '../shared/onCallOver';
import type { Piece } from '../shared/piece';
import { useInCallAudio } from '../shared/useInCallAudio';
import { useSettledSummary } from '../shared/useSettledParticipants';

/**
 * showLocalParticipant is left out because the screen works it out itself; a caller who could set
 * it might show the same person in the grid and in the floating tile.
 */
export interface CallContentProps
  extends Omit<CallParticipantsGridProps, 'showLocalParticipant'>,
    Pick<CallControlsProps, 'onHangupCallHandler'> {
  CallControls?: Piece<CallControlsProps, 'landscape' | 'onHangupCallHandler'>;
  /** Keeps the call from shrinking to a small window when the app is left. */
  disablePictureInPicture?: boolean;
  FloatingParticipantView?: Piece<FloatingParticipantViewProps>;
  /** "audio" plays at the ear; otherwise the call's settings decide. Only the first value counts. */
  initialInCallManagerAudioMode?: 'video' | 'audio';
  /** Has an effect only on iOS. */
  iOSPiPIncludeLocalParticipantVideo?: boolean;
  /** A shared screen brings the spotlight whatever is asked for. */
  layout?: 'grid' | 'spotlight';
  ScreenShareOverlay?: Piece;
}

/**
 * Spread after the caller's tile options, so that in picture-in-picture these nulls win over a
 * label or an indicator that the caller passed.
 */
const BARE_TILES = { ParticipantLabel: null, ParticipantNetworkQualityIndicator: null };

/** The floating tile starts in the corner of the others' reactions, and would hide them whole. */
const ReactionBesideFloatingTile = (props: ParticipantReactionProps) => (
  <ParticipantReaction {...props} corner="start" />
);

/** The screen of a joined call. */
export function CallContent({
  CallControls = DefaultControls,
  CallParticipantsList,
  disablePictureInPicture,
  evenGridColumns,
  FloatingParticipantView = DefaultFloatingView,
  initialInCallManagerAudioMode = 'video',
  iOSPiPIncludeLocalParticipantVideo: _,
  landscape,
  layout = 'grid',
  onHangupCallHandler,
  ParticipantView,
  ScreenShareOverlay = DefaultOverlay,
  ...tileOptions
}: CallContentProps) {
  const styles = useStyles();
  const { useHasOngoingScreenShare, useLocalParticipant } = useCallStateHooks();
  const local = useLocalParticipant();
  const { firstRemoteParticipant, remoteCountBucket } = useSettledSummary('remoteParticipants', summarize);
  const call = useCall();
  // Remembers the call rather than a flag, so a swap made in one call does not carry over to the
  // next.
  const [swappedCall, setSwappedCall] = useState<Call>();
  // With no call, swappedCall can be undefined as well, and without the first test the two would
  // count as swapped.
  const isSwapped = call !== undefined && call === swappedCall;
  const isInPiPMode = useIsInPiPMode();
  useAutoEnterPiPEffect(disablePictureInPicture);
  useExitPiPWithTheCall(isInPiPMode);
  useInCallAudio(initialInCallManagerAudioMode);

  // The hook has to come first: after a true layout test the || would skip it, and React needs the
  // same hooks in each render.
  const isSpotlight = useHasOngoingScreenShare() || layout === 'spotlight';
  const isSmallCall = remoteCountBucket === 1 || remoteCountBucket === 2;
  // With nobody else or with three and more, the grid shows the own picture itself, so a floating
  // tile would repeat it.
  const Floating = !isSpotlight && !isInPiPMode && isSmallCall ? FloatingParticipantView : null;
  // With two others a swap is set aside, not forgotten: if one of them leaves, the pictures are
  // swapped again.
  const showLocalParticipant = Floating !== null && isSwapped && remoteCountBucket === 1;
  const tile = { ...tileOptions, ...(isInPiPMode && BARE_TILES) };
  const tiles = { ...tile, CallParticipantsList, landscape, ParticipantView };

  function handleFloatingViewParticipantSwitch() {
    if (remoteCountBucket === 1) setSwappedCall(isSwapped ? undefined : call);
  }

  return (
    <View style={[landscape && common.row, styles.container]}>
      <View style={styles.participants}>
        <View style={styles.topLayer}>
          {Floating && (
            <Floating
              {...tile}
              objectFit="cover"
              onPressHandler={handleFloatingViewParticipantSwitch}
              participant={showLocalParticipant ? firstRemoteParticipant : local}
            />
          )}
        </View>
        {isSpotlight ? (
          <CallParticipantsSpotlight {...tiles} ScreenShareOverlay={ScreenShareOverlay} />
        ) : (
          <CallParticipantsGrid
            {...tiles}
            {...(Floating &&
              tile.ParticipantReaction === undefined && { ParticipantReaction: ReactionBesideFloatingTile })}
            evenGridColumns={evenGridColumns}
            showLocalParticipant={showLocalParticipant}
          />
        )}
      </View>
      {!isInPiPMode && CallControls && (
        <CallControls landscape={landscape} onHangupCallHandler={onHangupCallHandler} />
      )}
    </View>
  );
}

interface RemoteSummary {
  /** The other participant, when there is just one. */
  firstRemoteParticipant?: CallParticipant;
  /** 3 stands for three or more. */
  remoteCountBucket: number;
}

/**
 * Returns the earlier object when both values are unchanged, so its identity tells whether the
 * screen has anything new to draw. When a call goes from five others to six, the bucket is 3 and
 * the participant undefined both times, and before comes back.
 */
function summarize(remote: CallParticipant[], before?: RemoteSummary): RemoteSummary {
  const remoteCountBucket = Math.min(remote.length, 3);
  const firstRemoteParticipant = remote.length === 1 ? remote[0] : undefined;
  return before?.remoteCountBucket === remoteCountBucket &&
    before.firstRemoteParticipant === firstRemoteParticipant
    ? before
    : { firstRemoteParticipant, remoteCountBucket };
}

/**
 * Listens for the end of the call only while picture-in-picture is on. The result of onCallOver
 * goes back to React as the effect's cleanup, so it runs when the mode or the call changes and
 * when the screen goes.
 */
function useExitPiPWithTheCall(isInPiPMode: boolean) {
  const call = useCall();
  useEffect(() => {
    if (!call || !isInPiPMode) return;
    function exit(line: string) {
      videoLoggerSystem.getLogger('CallContent').debug(line);
      CallKitNativeModule.exitPipMode();
    }
    return onCallOver(call, {
      ended: () => exit('exiting PiP mode due to call.ended'),
      left: () => exit('exiting PiP mode due to callingState: LEFT'),
    });
  }, [call, isInPiPMode]);
}

/**
 * The theme's slots are spread last, so they win over the values here.
 */
const useStyles = createStyles((theme) => {
  const { callContent: slot, colors } = theme;
  return {
    container: { ...clearOfInsets(theme), backgroundColor: colors.sheetPrimary, flex: 1, ...slot.container },
    participants: { flex: 1, ...slot.callParticipantsContainer },
    topLayer: { ...COVER, pointerEvents: 'box-none', zIndex: Z_INDEX.IN_FRONT, ...slot.topContainer },
  };
});
