/*
 * Draws the ringing call for the callee: one picture behind everything, if there is one, then the
 * names, a line of text and the controls on top. The member list yields the picture, and its
 * presence also decides whether the texts get a plate. In the style arrays the theme's entry comes
 * last and so wins over the static layout.
 */
import { Image, StyleSheet, Text, View } from 'react-native';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useConnectedUser } from '../../providers/bindings/contexts';
import { useI18n } from '../../providers/i18n/I18nContext';
import { createStyles } from '../../providers/theme/createStyles';
import { IncomingCallControls as DefaultControls, type IncomingCallControlsProps } from '../controls/bars';
import { COVER, clearOfInsets, common } from '../shared/layout';
import type { Piece } from '../shared/piece';
import { UserInfo } from './UserInfo';
import { usePlate } from './usePlate';

export interface IncomingCallProps extends IncomingCallControlsProps {
  /**
   * Undefined brings the default controls, while null leaves the controls out.
   */
  IncomingCallControls?: Piece<IncomingCallControlsProps>;
  landscape?: boolean;
}

/** What the callee sees while the call rings. */
export function IncomingCall({
  IncomingCallControls = DefaultControls,
  landscape,
  ...handlers
}: IncomingCallProps) {
  const themed = useStyles();
  const { t } = useI18n();
  const cover = useCoverImage();
  const plate = usePlate(Boolean(cover));
  return (
    <View style={[styles.background, themed.background]}>
      {cover ? <Image resizeMode="cover" source={{ uri: cover }} style={COVER} /> : null}
      <View style={[styles.content, landscape && common.row, themed.content]}>
        <View style={[styles.topContainer, themed.topContainer]}>
          <UserInfo landscape={landscape} titleStyle={plate} />
          <Text style={[styles.incomingCallText, plate, themed.incomingCallText]}>
            {t('Incoming Call...')}
          </Text>
        </View>
        <View style={[styles.bottomContainer, themed.bottomContainer]}>
          <View style={[styles.incomingCallControls, themed.incomingCallControls]}>
            {IncomingCallControls && <IncomingCallControls {...handlers} />}
          </View>
        </View>
      </View>
    </View>
  );
}

/**
 * Takes the first other member with an image, out of all members and not just those named on the
 * screen. If Ben, Cleo and David have none and Emma comes fourth, it is Emma's. Without any the
 * result is undefined, and no image is drawn.
 */
function useCoverImage() {
  const { useCallMembers } = useCallStateHooks();
  const ownId = useConnectedUser()?.id;
  return useCallMembers().find(({ user }) => user.id !== ownId && user.image)?.user.image;
}

/** The screen's layout without the theme, for an app that builds one like it. */
export const styles = StyleSheet.create({
  background: { flex: 1 },
  content: { flex: 1 },
  topContainer: { flex: 1, justifyContent: 'center' },
  incomingCallText: { marginTop: 8, textAlign: 'center' },
  bottomContainer: { flex: 1, justifyContent: 'center' },
  incomingCallControls: { justifyContent: 'center' },
});

/**
 * The slot is spread first for parts without defaults here, such as `topContainer`. The entries
 * after it replace its own, so each must spread its part of the slot once more, or the theme's
 * values would be lost.
 */
const useStyles = createStyles((theme) => {
  const { colors, incomingCall: slot, typefaces } = theme;
  return {
    ...slot,
    background: { backgroundColor: colors.sheetTertiary, ...slot.background },
    content: { ...clearOfInsets(theme), ...slot.content },
    incomingCallText: { color: colors.textPrimary, ...typefaces.heading6, ...slot.incomingCallText },
  };
});
