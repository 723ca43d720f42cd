import { Text, View } from 'react-native';
import { createStyles, primitives, useTheme } from '../../chat';
import { State, States } from '../States';

const familyOf = (token: string) => token.replace(/[A-Z\d].*/, '');

export default function Colors() {
  const styles = useStyles();
  const tokens = Object.entries(useTheme().theme.semantics);
  const families = [...new Set(tokens.map(([token]) => familyOf(token)))];
  return (
    <States>
      {families.map((family) => (
        <State key={family} name={family}>
          {tokens
            .filter(([token]) => familyOf(token) === family)
            .map(([token, color]) => (
              <View key={token} style={styles.token}>
                <View style={[styles.swatch, { backgroundColor: color }]} />
                <Text style={styles.name}>{token}</Text>
                <Text style={styles.value}>{color}</Text>
              </View>
            ))}
        </State>
      ))}
    </States>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  token: { alignItems: 'center', flexDirection: 'row', gap: primitives.spacingXs },
  swatch: {
    borderColor: semantics.borderCoreOpacitySubtle,
    borderRadius: primitives.radiusSm,
    borderWidth: 1,
    height: 24,
    width: 40,
  },
  name: { color: semantics.textPrimary, fontSize: primitives.typographyFontSizeXs, marginEnd: 'auto' },
  value: { color: semantics.textTertiary, fontSize: primitives.typographyFontSizeXxs },
}));
