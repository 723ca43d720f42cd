/*
 * Draws a participant's connection quality as three SVG bars. The quality is looked up in a table
 * of grades, and the matching row decides how many bars are lit, in which theme colour, and which
 * text a screen reader hears. A quality without a row draws nothing at all.
 */
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { type CallParticipant, SfuModels } from '../../../clients/call';
import { useI18n } from '../../providers/i18n/I18nContext';
import { createStyles } from '../../providers/theme/createStyles';
import { Z_INDEX } from '../../providers/theme/stacking';
import { useTheme } from '../../providers/theme/ThemeContext';
import { square } from '../shared/layout';

/**
 * Ordered from the left and shortest to the right and tallest, since a bar's index decides whether
 * it is lit.
 */
const BARS = ['M9.97559 22.3379V19.616', 'M16.7808 22.3379V15.5331', 'M23.5854 22.3379V11.4502'];

const { EXCELLENT, GOOD, POOR } = SfuModels.ConnectionQuality;

/**
 * The name is both the key handed to the translator and, once translated, the accessible label.
 */
const GRADES = [
  { quality: EXCELLENT, litBars: 3, color: 'iconSuccess', name: 'Excellent connection' },
  { quality: GOOD, litBars: 2, color: 'iconSuccess', name: 'Good connection' },
  { quality: POOR, litBars: 1, color: 'iconWarning', name: 'Poor connection' },
] as const;

export interface ParticipantNetworkQualityIndicatorProps {
  participant: CallParticipant;
}

/** Three bars for a participant's connection; nothing while it is not known. */
export function ParticipantNetworkQualityIndicator({ participant }: ParticipantNetworkQualityIndicatorProps) {
  const { colors } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  const grade = GRADES.find(({ quality }) => quality === participant.connectionQuality);
  if (!grade) return null;
  return (
    <View accessible aria-label={t(grade.name)} role="img" style={styles.container}>
      <Svg height="100%" viewBox="0 0 34 34" width="100%">
        {BARS.map((bar, index) => {
          // For a good connection litBars is 2, so indexes 0 and 1 take iconSuccess and index 2
          // keeps iconPrimary.
          const color = colors[index < grade.litBars ? grade.color : 'iconPrimary'];
          return <Path d={bar} fill={color} key={bar} stroke={color} strokeLinecap="round" strokeWidth={3} />;
        })}
      </Svg>
    </View>
  );
}

const useStyles = createStyles(({ colors, participantNetworkQualityIndicator, variants }) => ({
  container: {
    ...square(variants.iconSizes.lg),
    alignSelf: 'flex-end',
    backgroundColor: colors.sheetOverlay,
    borderTopStartRadius: 5,
    zIndex: Z_INDEX.IN_FRONT,
    ...participantNetworkQualityIndicator.container,
  },
}));
