/*
 * Shows rows that lead to the pinned messages, the media and the files of a channel, each opening
 * a full-screen modal. A hook builds the default rows and lets an app's function rework them. The
 * section then maps the result twice, once to rows and once to modals, and one piece of state says
 * which modal is open.
 */
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { ModalImageGallery } from '../../attachments/gallery/galleryPlaces';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import type { Translator } from '../../root/i18n/translator';
import { useStableCallback } from '../../root/useStableCallback';
import { useTheme } from '../../theme/ThemeContext';
import type { IconComponent } from '../../ui/icons/IconProps';
import { square } from '../../ui/shapes';
import { ICON_SIZE } from '../look';
import { ActionCard, ChannelDetailsActionItem } from '../parts/ChannelDetailsActionItem';
import { ChannelDetailsModal } from '../parts/ChannelDetailsModal';
import { ModalHeader } from '../parts/ModalHeader';

export interface ChannelDetailsNavigationItem {
  Icon: IconComponent;
  label: string;
  /** Called in place of opening the section. */
  onPress?: () => void;
  /**
   * Identifies the row in several places: as React key for row and modal, in the test ID, as the
   * open state and for the choice of list. It must therefore be unique among the items.
   */
  section: string;
}

/**
 * The order of the returned array is the order of the rows, and an empty array leaves the card
 * without rows.
 */
export type GetChannelDetailsNavigationItems = (options: {
  context: { t: Translator };
  defaultItems: ChannelDetailsNavigationItem[];
}) => ChannelDetailsNavigationItem[];

export interface ChannelDetailsNavigationSectionProps {
  /** Lets an app drop, reorder, change or add rows. */
  getNavigationItems?: GetChannelDetailsNavigationItems | null;
}

/**
 * Stands in when no function is given. As a module constant it keeps its identity, so it does not
 * make the memo below run again.
 */
export const getChannelDetailsNavigationItems: GetChannelDetailsNavigationItems = ({ defaultItems }) =>
  defaultItems;

export function useChannelDetailsNavigationItems({
  getNavigationItems,
}: ChannelDetailsNavigationSectionProps = {}) {
  // Both null and undefined choose the default. A function created anew on each render makes the
  // items be built anew each time, so a stable one is better.
  const choose = getNavigationItems ?? getChannelDetailsNavigationItems;
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  return useMemo(() => {
    const defaultItems = [
      {
        Icon: icons.Pin,
        label: t('channelDetails.navigation.pinnedMessages.label'),
        section: 'pinned-messages',
      },
      {
        Icon: icons.Picture,
        label: t('channelDetails.navigation.photosAndVideos.label'),
        section: 'photos-and-videos',
      },
      { Icon: icons.Folder, label: t('channelDetails.navigation.files.label'), section: 'files' },
    ];
    // The translator goes along so that an app can label its own rows in the user's language.
    return choose({ context: { t }, defaultItems });
  }, [choose, icons, t]);
}

/**
 * Maps a section to its list. An id outside the three built-in ones gives an empty body under the
 * modal's header, so a custom row usually wants its own onPress. The media list has the image
 * gallery beside it, within the same modal.
 */
function SectionList({ section }: { section: string }) {
  const { FileAttachmentList, MediaList, PinnedMessageList } = useComponentsContext();
  if (section === 'pinned-messages') return <PinnedMessageList />;
  if (section === 'files') return <FileAttachmentList />;
  if (section !== 'photos-and-videos') return null;
  return (
    <>
      <MediaList />
      <ModalImageGallery />
    </>
  );
}

export function ChannelDetailsNavigationSection(props: ChannelDetailsNavigationSectionProps) {
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  const items = useChannelDetailsNavigationItems(props);
  // Holds the section whose modal is open, or undefined for none, so two can't be open at once.
  const [open, setOpen] = useState<string>();
  const close = useStableCallback(() => setOpen(undefined));
  // One element shared by all rows. It is hidden from screen readers, as the row's label already
  // says where it leads.
  const chevron = (
    <View aria-hidden>
      <icons.ChevronRight {...square(ICON_SIZE)} stroke={semantics.textTertiary} />
    </View>
  );

  // A row with its own onPress does not touch the open state, so its modal stays closed. Leaving a
  // section sets the state to undefined, whichever modal asked for it.
  return (
    <>
      <ActionCard>
        {items.map(({ Icon, label, onPress, section }) => (
          <ChannelDetailsActionItem
            Icon={Icon}
            key={section}
            label={label}
            onPress={onPress ?? (() => setOpen(section))}
            testID={`channel-details-${section}`}
            trailing={chevron}
          />
        ))}
      </ActionCard>
      {/* One for each section, so that it still shows its list while it slides away. */}
      {items.map(({ label, section }) => (
        <ChannelDetailsModal
          accessibilityLabel={label}
          key={section}
          onClose={close}
          presentationStyle="fullScreen"
          visible={open === section}
        >
          <ModalHeader
            additionalCloseButtonProps={{ LeadingIcon: icons.ChevronLeft, type: 'ghost' }}
            onClose={close}
            title={label}
          />
          <SectionList section={section} />
        </ChannelDetailsModal>
      ))}
    </>
  );
}
