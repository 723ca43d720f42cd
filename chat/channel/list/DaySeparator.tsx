import { memo } from 'react';
import type { Message } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../../ui/box/Box';
import { useMessageDateSeparator } from './useMessageDateSeparator';

interface DaySeparatorProps {
  message?: Message;
  previousMessage?: Message;
}

/** The date between the two, when the message is the first of its day. */
export const DaySeparator = memo(function DaySeparator({ message, previousMessage }: DaySeparatorProps) {
  const styles = useStyles();
  const { InlineDateSeparator } = useComponentsContext();
  const { allowDateSeparatorForSystemMessages, hideDateSeparators } = useChannelContext();
  const date = useMessageDateSeparator({ hideDateSeparators, message, previousMessage });
  if (!date || (message?.type === 'system' && !allowDateSeparatorForSystemMessages)) return null;
  return (
    <Box style={styles.container}>
      <InlineDateSeparator date={date} />
    </Box>
  );
});

const useStyles = createStyles(({ messageList }) => ({
  container: { paddingVertical: primitives.spacingXs, ...messageList.inlineDateSeparatorContainer },
}));
