import { ScrollView, View } from 'react-native';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import type { MessageActionItem } from '../../root/contexts/messageActionTypes';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { useMaxItemWidth, useOverlayBounds } from '../layer/useOverlayBounds';

/** In a low window the menu scrolls, and leaves this much to the reaction picker and the message. */
const ROOM_ABOVE = 136;
const LEAST_HEIGHT = 64;
const LEAST_WIDTH = 250;
const BORDER_WIDTH = 1;

export interface MessageActionListProps {
  messageActions: MessageActionItem[];
}

function Group({ entries }: { entries: MessageActionItem[] }) {
  const { MessageActionListItem } = useComponentsContext();
  return entries.map((entry, index) => (
    <MessageActionListItem {...entry} index={index} key={entry.title} length={entries.length} />
  ));
}

export function MessageActionList({ messageActions }: MessageActionListProps) {
  const styles = useStyles();
  const label = useA11yLabel('messageMenu.actionList.accessibilityLabel') ?? 'Message action list';
  const { maxY, minY } = useOverlayBounds();
  const minWidth = Math.min(LEAST_WIDTH, useMaxItemWidth() - 2 * BORDER_WIDTH);
  if (messageActions.length === 0) return null;

  const maxHeight = Math.max(LEAST_HEIGHT, maxY - minY - ROOM_ABOVE);
  return (
    <ScrollView
      aria-label={label}
      contentContainerStyle={[{ minWidth }, styles.content]}
      role="menu"
      style={[{ maxHeight }, styles.panel]}
    >
      <Group entries={messageActions.filter(({ type }) => type === 'standard')} />
      <View role="separator" style={styles.separator} />
      <Group entries={messageActions.filter(({ type }) => type === 'destructive')} />
    </ScrollView>
  );
}

const useStyles = createStyles(({ messageMenu: { actionList }, semantics }) => ({
  content: {
    backgroundColor: semantics.backgroundCoreElevation2,
    borderRadius: primitives.radiusXl,
    flexGrow: 1,
    padding: primitives.spacingXxs,
    ...actionList.contentContainer,
  },
  panel: {
    backgroundColor: semantics.backgroundCoreElevation2,
    borderColor: semantics.borderCoreDefault,
    borderRadius: primitives.radiusLg,
    borderWidth: BORDER_WIDTH,
    marginTop: primitives.spacingXs,
    ...actionList.container,
  },
  separator: {
    backgroundColor: semantics.borderCoreDefault,
    height: 1,
    marginVertical: primitives.spacingXxs,
  },
}));
