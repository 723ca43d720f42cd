/*
 * Draws the details screen of one channel: a bar on top and, below it, a scroll view with the
 * profile, navigation, member and action sections. The outer component picks the content, the
 * app's or the kit's own, and adds a notification target around it; the content then takes the
 * sections from the components context. Both read the channel from the details context, so no
 * channel is passed down as a prop.
 */
import { ScrollView, View } from 'react-native';
import { useIsDirectChat } from '../../channel-list/actions/channelFacts';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { NotificationList } from '../../ui/notifications/NotificationList';
import { DetailsTarget, useChannelDetailsContext } from '../state/ChannelDetailsContext';

export interface ChannelDetailsProps {
  /** Without it there is no back button. */
  onBack?: () => void;
}

export function ChannelDetailsContent({ onBack }: ChannelDetailsProps) {
  const styles = useStyles();
  // A direct chat gets neither the edit button nor the member section; both hang on this one flag.
  const isGroup = !useIsDirectChat(useChannelDetailsContext().channel);
  const {
    ChannelDetailsActionsSection,
    ChannelDetailsEditButton,
    ChannelDetailsMemberSection,
    ChannelDetailsNavHeader,
    ChannelDetailsNavigationSection,
    ChannelDetailsProfile,
  } = useComponentsContext();
  // Building the element here does not mount the button. In a direct chat the header gets
  // undefined instead, so the button's hooks never run there.
  const editButton = (
    <View style={styles.action}>
      <ChannelDetailsEditButton />
    </View>
  );

  return (
    <View style={styles.container}>
      <ChannelDetailsNavHeader action={isGroup ? editButton : undefined} onBack={onBack} />
      <ScrollView contentContainerStyle={styles.scrollContent}>
        <ChannelDetailsProfile />
        <ChannelDetailsNavigationSection />
        {isGroup && <ChannelDetailsMemberSection />}
        <ChannelDetailsActionsSection />
      </ScrollView>
    </View>
  );
}

/** The details of the channel that a `ChannelDetailsContextProvider` above it holds. */
export function ChannelDetails({ onBack }: ChannelDetailsProps) {
  const { channel } = useChannelDetailsContext();
  // Null and undefined both fall back to the content above.
  const Content = useComponentsContext().ChannelDetailsContent ?? ChannelDetailsContent;
  // A channel without a cid gets no notification target and no list. The root element differs
  // between the two returns, so a render after the cid has appeared mounts the content anew and
  // its local state starts over.
  if (!channel.cid) return <Content onBack={onBack} />;
  return (
    <DetailsTarget kind="channel-details">
      <Content onBack={onBack} />
      <NotificationList />
    </DetailsTarget>
  );
}

const useStyles = createStyles(({ channelDetails, semantics }) => ({
  action: { flexGrow: 0, flexShrink: 0 },
  container: { backgroundColor: semantics.backgroundCoreApp, flex: 1, ...channelDetails.container },
  scrollContent: {
    gap: primitives.spacingMd,
    paddingBottom: primitives.spacing3xl,
    paddingHorizontal: primitives.spacingMd,
    paddingTop: primitives.spacing2xl,
    ...channelDetails.scrollContent,
  },
}));
