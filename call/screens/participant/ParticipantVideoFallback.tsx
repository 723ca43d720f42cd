import { Text, View } from 'react-native';
import type { CallParticipant } from '../../../clients/call';
import { createStyles } from '../../providers/theme/createStyles';
import { CENTRED, COVER } from '../shared/layout';
import { Avatar } from './Avatar';

export interface ParticipantVideoFallbackProps {
  participant: CallParticipant;
}

/** Stands where no video is drawn. */
export function ParticipantVideoFallback({ participant }: ParticipantVideoFallbackProps) {
  const { container, label, ...avatar } = useStyles();
  return (
    <View style={container}>
      {participant.image ? (
        <Avatar
          participant={participant}
          style={{ container: avatar.box, image: avatar.image, text: avatar.text }}
        />
      ) : (
        <Text style={label}>{participant.name ?? participant.userId}</Text>
      )}
    </View>
  );
}

const useStyles = createStyles(({ colors, participantVideoFallback: slot, typefaces }) => ({
  container: { ...COVER, ...CENTRED, backgroundColor: colors.sheetTertiary, ...slot.container },
  // A browser breaks a word that is wider than the tile only where the text has a width to keep to.
  label: {
    color: colors.textPrimary,
    maxWidth: '100%',
    textAlign: 'center',
    ...typefaces.bodyBold,
    ...slot.label,
  },
  box: slot.avatarContainer,
  image: slot.avatarImage,
  text: slot.avatarText,
}));
