import { type ComponentType, useMemo } from 'react';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';
import type { CallParticipant } from '../../../clients/call';
import { scrolledSideways } from '../../../platform';
import { ComponentTestIds } from '../../providers/testIds';
import { useTheme } from '../../providers/theme/ThemeContext';
import {
  ParticipantView as DefaultTile,
  type ParticipantViewProps,
  type TileOptions,
} from '../participant/ParticipantView';
import { common, useMeasuredSize } from '../shared/layout';
import type { Piece } from '../shared/piece';
import {
  calculateParticipantViewSize,
  DEFAULT_NUMBER_OF_COLUMNS,
  getAutoNumberOfColumns,
  getVisibleRows,
} from './gridSizing';
import { useTilesOnScreen } from './useTilesOnScreen';

const MOST_IN_A_STACK = 2;

export interface LayoutOptions extends TileOptions {
  landscape?: boolean;
  ParticipantView?: Piece<ParticipantViewProps>;
}

export interface CallParticipantsListProps extends LayoutOptions {
  /** Lets the list choose only between two and four columns. */
  evenGridColumns?: boolean;
  /** One row that scrolls sideways. */
  horizontal?: boolean;
  /** Unless it is given, the list chooses. */
  numberOfColumns?: number;
  participants: CallParticipant[];
}

/** One or two tiles share the space; more stand in a list that scrolls. */
export function CallParticipantsList({ ParticipantView = DefaultTile, ...list }: CallParticipantsListProps) {
  if (!ParticipantView) return null;
  const { evenGridColumns, horizontal, landscape, numberOfColumns, participants, ...tile } = list;
  if (horizontal || participants.length > MOST_IN_A_STACK)
    // Turned, the list begins at its start again, on a phone without reporting that it has moved.
    return <ScrollingTiles {...list} key={horizontal ? 'row' : 'grid'} Tile={ParticipantView} />;
  return participants.map((participant) => (
    <ParticipantView
      {...tile}
      key={participant.sessionId}
      participant={participant}
      style={common.fill}
      trackType="videoTrack"
    />
  ));
}

// Not a FlatList: that mounts a row's tiles anew whenever the row changes, and their pictures would blink each time
// that somebody comes, goes or moves up.
function ScrollingTiles({
  evenGridColumns,
  horizontal = false,
  landscape,
  numberOfColumns,
  participants,
  Tile,
  ...tile
}: Omit<CallParticipantsListProps, 'ParticipantView'> & { Tile: ComponentType<ParticipantViewProps> }) {
  const [{ width, height } = { width: 0, height: 0 }, onLayout] = useMeasuredSize();
  const grid = { containerHeight: height, containerWidth: width, participantsLength: participants.length };
  const columns =
    numberOfColumns ??
    (horizontal ? DEFAULT_NUMBER_OF_COLUMNS : getAutoNumberOfColumns({ ...grid, evenGridColumns }));
  const tileStyle = useTileStyle({ ...grid, horizontal, numberOfColumns: columns }, horizontal || landscape);
  const { isOnScreen, scrolledTo } = useTilesOnScreen({
    sessionIds: participants.map(({ sessionId }) => sessionId),
    ...(horizontal
      ? { lineLength: width / columns, tilesPerLine: 1, viewLength: width }
      : {
          lineLength: height / getVisibleRows(participants.length, columns),
          tilesPerLine: columns,
          viewLength: height,
        }),
  });

  return (
    <ScrollView
      contentContainerStyle={!horizontal && styles.rows}
      horizontal={horizontal}
      onLayout={onLayout}
      onScroll={({ nativeEvent }) =>
        scrolledTo(horizontal ? scrolledSideways(nativeEvent) : nativeEvent.contentOffset.y)
      }
      scrollEventThrottle={50}
      showsHorizontalScrollIndicator={false}
      style={common.fill}
      testID={ComponentTestIds.CALL_PARTICIPANTS_LIST}
    >
      {participants.map((participant) => (
        <View key={participant.sessionId} style={[common.row, !horizontal && { width: `${100 / columns}%` }]}>
          <Tile
            {...tile}
            isVisible={isOnScreen(participant.sessionId)}
            participant={participant}
            style={tileStyle}
            trackType="videoTrack"
          />
        </View>
      ))}
    </ScrollView>
  );
}

type Cells = Omit<Parameters<typeof calculateParticipantViewSize>[0], 'horizontalMargin' | 'margin'>;

/** Keeps its identity for as long as the tiles keep their size. */
function useTileStyle(cells: Cells, isRounded = false) {
  const { borderRadiusSizes, spacingSizes } = useTheme().theme.variants;
  const { sm: horizontalMargin, xs: margin } = spacingSizes;
  const { itemHeight, itemWidth } = calculateParticipantViewSize({ ...cells, horizontalMargin, margin });
  const marginHorizontal = cells.horizontal ? horizontalMargin : margin;
  return useMemo(
    (): ViewStyle => ({
      // A browser's scroll bar takes its room from the tiles.
      flexShrink: 1,
      height: Math.max(0, itemHeight),
      width: Math.max(0, itemWidth),
      marginHorizontal,
      marginVertical: margin,
      ...(isRounded && { borderRadius: borderRadiusSizes.sm }),
    }),
    [borderRadiusSizes.sm, isRounded, itemHeight, itemWidth, margin, marginHorizontal],
  );
}

const styles = StyleSheet.create({ rows: { flexDirection: 'row', flexWrap: 'wrap' } });
