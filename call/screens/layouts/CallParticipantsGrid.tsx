/*
 * Chooses whose tiles the grid holds and leaves their arrangement to the list. The choice depends
 * on picture-in-picture, on how many others are in the call and on showLocalParticipant, which has
 * to agree with what the floating tile outside shows.
 */
import { View } from 'react-native';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useIsInPiPMode } from '../../providers/pip/pipState';
import { ComponentTestIds } from '../../providers/testIds';
import { createStyles } from '../../providers/theme/createStyles';
import { common } from '../shared/layout';
import type { Piece } from '../shared/piece';
import { useSettledParticipants } from '../shared/useSettledParticipants';
import {
  type CallParticipantsListProps,
  CallParticipantsList as DefaultList,
  type LayoutOptions,
} from './CallParticipantsList';
import { useOnlyTile } from './useOnlyTile';

export interface CallParticipantsGridProps
  extends LayoutOptions,
    Pick<CallParticipantsListProps, 'evenGridColumns'> {
  /**
   * Undefined brings the default list; null leaves the grid's container empty.
   */
  CallParticipantsList?: Piece<CallParticipantsListProps>;
  /** With one or two others, shows the own picture in their place. */
  showLocalParticipant?: boolean;
}

/** The layout of a call in which nobody shares a screen. */
export function CallParticipantsGrid({
  CallParticipantsList = DefaultList,
  showLocalParticipant = false,
  ...list
}: CallParticipantsGridProps) {
  const styles = useStyles();
  const participants = useShownParticipants(showLocalParticipant);
  return (
    <View
      style={[list.landscape && common.row, styles.container]}
      testID={ComponentTestIds.CALL_PARTICIPANTS_GRID}
    >
      {CallParticipantsList && <CallParticipantsList {...list} participants={participants} />}
    </View>
  );
}

function useShownParticipants(showLocalParticipant: boolean) {
  const { useDominantSpeaker, useLocalParticipant } = useCallStateHooks();
  const speaker = useDominantSpeaker();
  const local = useLocalParticipant();
  const remote = useSettledParticipants('remoteParticipants');
  const everybody = useSettledParticipants('participants');

  // The one tile for picture-in-picture: the dominant speaker unless that is oneself, else the
  // first of the others, else oneself when alone.
  const only = speaker && !speaker.isLocalParticipant ? speaker : (remote[0] ?? local);
  // Called in every render because it is a hook; outside picture-in-picture its effect returns at
  // once.
  useOnlyTile(only);
  if (useIsInPiPMode()) return only ? [only] : [];
  // With no others or more than two, nothing floats, so everybody gets a tile, oneself included.
  if (remote.length === 0 || remote.length > 2) return everybody;
  // Whoever is left out here stands in the floating tile.
  return showLocalParticipant && local ? [local] : remote;
}

const useStyles = createStyles(({ callParticipantsGrid, colors }) => ({
  container: { backgroundColor: colors.sheetPrimary, flex: 1, ...callParticipantsGrid.container },
}));
