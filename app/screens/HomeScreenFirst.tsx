import { StyleSheet, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useRenewal } from '../../platform';
import { TEXTS } from '../texts';
import { AppIcon } from '../ui/AppIcon';
import { Button } from '../ui/Button';
import { CentredPage } from '../ui/layout';
import { C } from '../ui/palette';
import { s } from '../ui/styles';
import { P, Title } from '../ui/text';

const { title, text, steps, hint, skip } = TEXTS.homeScreen;

/** As Safari shows it. */
const ShareSign = () => (
  <Svg width={28} height={28} viewBox="0 0 20 20">
    <Path
      d="M10 12V2.5M7 5.25l3-3 3 3M6.5 8H6a2 2 0 0 0-2 2v5.5a2 2 0 0 0 2 2h8a2 2 0 0 0 2-2V10a2 2 0 0 0-2-2h-.5"
      fill="none"
      stroke={C.maroon}
      strokeWidth={1.5}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

/** For an iPhone's browser. Whoever joins there is a stranger again in the app on the home screen. */
export function HomeScreenFirst({ onSkip }: { onSkip: () => void }) {
  useRenewal();
  return (
    <CentredPage>
      <AppIcon />
      <Title>{title}</Title>
      <P center>{text}</P>
      <View role="list" style={styles.steps}>
        {steps.map((step, index) => (
          <View key={step} role="listitem" style={styles.step}>
            <Text style={styles.number}>{index + 1}</Text>
            <Text style={[s.name, s.rowText]}>{step}</Text>
            {index === 0 && <ShareSign />}
          </View>
        ))}
      </View>
      <P center>{hint}</P>
      <Button kind="plain" label={skip} onPress={onSkip} />
    </CentredPage>
  );
}

const styles = StyleSheet.create({
  steps: {
    borderRadius: 14,
    borderWidth: 1,
    borderColor: C.line,
    backgroundColor: C.white,
    overflow: 'hidden',
  },
  step: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  number: {
    width: 30,
    height: 30,
    borderRadius: 15,
    lineHeight: 30,
    textAlign: 'center',
    fontSize: 17,
    fontWeight: '700',
    color: C.cream,
    backgroundColor: C.maroon,
  },
});
