/*
 * Builds the lobby's closing block: a lock icon beside a sentence about who is in the call, and
 * under it the join button if one was given. The count comes from the call session, `whoIsIn`
 * picks the sentence for it, and `t` translates the text and fills in the number. The join handler
 * is only passed through.
 */
import { useMemo } from 'react';
import { Text, View } from 'react-native';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useI18n } from '../../providers/i18n/I18nContext';
import { Lock } from '../../providers/icons/icons';
import { createStyles } from '../../providers/theme/createStyles';
import { useTheme } from '../../providers/theme/ThemeContext';
import { CENTRED } from '../shared/layout';
import type { Piece } from '../shared/piece';
import type { JoinCallButtonProps } from './JoinCallButton';

export interface LobbyFooterProps extends Pick<JoinCallButtonProps, 'onJoinCallHandler'> {
  /** There is none unless it is given. */
  JoinCallButton?: Piece<JoinCallButtonProps, 'onJoinCallHandler'>;
}

/**
 * Returns translation keys, not finished text. They must match the translation tables letter for
 * letter, placeholder included. A count of 3 picks the last one, which `t` turns into "There are 3
 * more people in the call."
 */
function whoIsIn(count: number) {
  if (count === 0) return 'Currently there are no other participants in the call.';
  if (count === 1) return 'There is {{numberOfParticipants}} more person in the call.';
  return 'There are {{numberOfParticipants}} more people in the call.';
}

/** Says how many are in the call already, above the button that joins it. */
export function LobbyFooter({ JoinCallButton, onJoinCallHandler }: LobbyFooterProps) {
  const { colors, variants } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  const { useCallSession } = useCallStateHooks();
  // While there is no session the count is 0, so the footer says that nobody else is there.
  const numberOfParticipants = useCallSession()?.participants.length ?? 0;
  // `t` is a dependency so that the sentence is rebuilt when the translation function changes, not
  // only when the count does.
  const text = useMemo(
    () =>
      `${t('You are about to join a call.')} ${t(whoIsIn(numberOfParticipants), { numberOfParticipants })}`,
    [numberOfParticipants, t],
  );
  return (
    <View style={styles.container}>
      <View style={styles.box}>
        <Lock color={colors.iconPrimary} size={variants.iconSizes.md} />
        <Text style={styles.text}>{text}</Text>
      </View>
      {JoinCallButton && <JoinCallButton onJoinCallHandler={onJoinCallHandler} />}
    </View>
  );
}

/**
 * The theme can override the outer container and the text through its `lobby` slots. The box
 * between them takes its colours and radius from the theme but has no slot.
 */
const useStyles = createStyles(({ colors, lobby, variants }) => ({
  container: { padding: variants.spacingSizes.sm, ...lobby.infoContainer },
  box: {
    ...CENTRED,
    backgroundColor: colors.sheetTertiary,
    borderRadius: variants.borderRadiusSizes.sm,
    flexDirection: 'row',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 4,
  },
  text: {
    color: colors.textPrimary,
    flexShrink: 1,
    fontSize: variants.fontSizes.sm,
    fontWeight: '400',
    lineHeight: 20,
    ...lobby.infoText,
  },
}));
