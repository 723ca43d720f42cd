import type { PropsWithChildren } from 'react';
import { type ModalProps, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { Modal } from '../../../platform';
import { createStyles } from '../../theme/createStyles';
import { CoveredNotice } from '../../ui/notifications/CoveredNotice';
import { SafeAreaViewWrapper } from '../../ui/SafeAreaViewWrapper';
import { page } from '../look';
import { keepsEvents } from './keepsEvents';

// A modal spans the whole window, which on a computer is far wider than a poll.
const MAX_WIDTH = 640;
const HEADER_HEIGHT = 72;

export type PollModalProps = PropsWithChildren<
  Pick<ModalProps, 'animationType' | 'aria-label' | 'onRequestClose' | 'visible'>
>;

/** A whole screen of a poll. It repeats the failures that the chat shows behind it. */
export function PollModal({ animationType = 'slide', children, ...modal }: PollModalProps) {
  const styles = useStyles();
  return (
    <Modal
      {...modal}
      animationType={animationType}
      navigationBarTranslucent
      presentationStyle="pageSheet"
      statusBarTranslucent
    >
      <GestureHandlerRootView {...keepsEvents} style={styles.page}>
        <SafeAreaViewWrapper style={styles.page}>
          <View style={styles.column}>
            {children}
            <View style={styles.notices}>
              <CoveredNotice />
            </View>
          </View>
        </SafeAreaViewWrapper>
      </GestureHandlerRootView>
    </Modal>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  page: page(semantics),
  column: { alignSelf: 'center', flex: 1, maxWidth: MAX_WIDTH, width: '100%' },
  notices: { position: 'absolute', top: HEADER_HEIGHT, width: '100%' },
}));
