/*
 * Gives the first settled participant the large place and passes the others to the shared list
 * component as a strip. If the first one shares a screen, the large tile shows that track and the
 * strip holds everybody, so the camera picture of the sharer still has a place. The strip is a
 * sideways row below the main tile, or one column beside it in landscape.
 */
import { View } from 'react-native';
import { hasScreenShare } from '../../../clients/call';
import { useCall } from '../../providers/bindings/contexts';
import { useSpeakerLayoutSortPreset } from '../../providers/bindings/participantHooks';
import { useIsInPiPMode } from '../../providers/pip/pipState';
import { ComponentTestIds } from '../../providers/testIds';
import { createStyles } from '../../providers/theme/createStyles';
import { ParticipantView as DefaultTile } from '../participant/ParticipantView';
import { common } from '../shared/layout';
import type { Piece } from '../shared/piece';
import { useSettledParticipants } from '../shared/useSettledParticipants';
import {
  type CallParticipantsListProps,
  CallParticipantsList as DefaultList,
  type LayoutOptions,
} from './CallParticipantsList';
import { useOnlyTile } from './useOnlyTile';

export interface CallParticipantsSpotlightProps extends LayoutOptions {
  /**
   * With null the strip stays empty but keeps its share of the room.
   */
  CallParticipantsList?: Piece<CallParticipantsListProps>;
  /** Shown in place of the own shared screen. There is none unless it is given. */
  ScreenShareOverlay?: Piece;
}

/** One large tile for the first participant or their shared screen, and a strip of the others. */
export function CallParticipantsSpotlight({
  CallParticipantsList = DefaultList,
  landscape,
  ParticipantView = DefaultTile,
  ScreenShareOverlay,
  ...tile
}: CallParticipantsSpotlightProps) {
  const styles = useStyles();
  const isInPiPMode = useIsInPiPMode();
  const participants = useSettledParticipants('participants');
  useSpeakerLayoutSortPreset(useCall(), participants.length === 2);

  // With no participants main is undefined: no large tile is drawn, and the strip gets an empty
  // list.
  const [main, ...others] = participants;
  const isSharing = main !== undefined && hasScreenShare(main);
  const isAlone = participants.length === 1;
  const mainTrack = isSharing ? 'screenShareTrack' : 'videoTrack';
  // The track counts as well as the person: for a remote sharer in picture-in-picture only the
  // screen is kept, and their camera picture is given up like those of the others.
  useOnlyTile(main, mainTrack);
  const besideStrip = landscape ? styles.mainBesideStrip : styles.mainAboveStrip;

  return (
    <View
      style={[landscape && common.row, styles.container]}
      testID={ComponentTestIds.CALL_PARTICIPANTS_SPOTLIGHT}
    >
      {isSharing && main.isLocalParticipant && ScreenShareOverlay ? (
        <ScreenShareOverlay />
      ) : (
        main &&
        ParticipantView && (
          <ParticipantView
            {...tile}
            objectFit={isSharing ? 'contain' : 'cover'}
            participant={main}
            style={isAlone ? styles.mainAlone : besideStrip}
            trackType={mainTrack}
          />
        )
      )}
      {!isInPiPMode && !isAlone && (
        <View style={styles.strip}>
          {CallParticipantsList && (
            <CallParticipantsList
              {...tile}
              horizontal={!landscape}
              landscape={landscape}
              numberOfColumns={landscape ? 1 : 2}
              participants={isSharing ? participants : others}
              ParticipantView={ParticipantView}
            />
          )}
        </View>
      )}
    </View>
  );
}

const useStyles = createStyles(({ callParticipantsSpotlight: slot, colors, variants }) => {
  // A flex of 2 against the strip's 1 gives the main tile about two thirds of the length. The slot
  // comes after these values in both styles, so a theme can change them.
  const main = { borderRadius: variants.borderRadiusSizes.sm, flex: 2, overflow: 'hidden' } as const;
  return {
    container: { backgroundColor: colors.sheetPrimary, flex: 1, ...slot.container },
    mainAlone: { flex: 1, ...slot.fullScreenSpotlightContainer },
    mainAboveStrip: { ...main, marginHorizontal: variants.spacingSizes.xs, ...slot.spotlightContainer },
    mainBesideStrip: { ...main, marginHorizontal: 0, ...slot.spotlightContainer },
    strip: { flex: 1, ...slot.callParticipantsListContainer },
  };
});
