/*
 * Lists the colours of the current theme by token, with a swatch and the value, grouped into
 * families by the start of the name. Above them stand samples of text on the ground where it is
 * used. Everything is read from the theme at render time, so a token added to it appears without a
 * change here.
 */
import { Text, View } from 'react-native';
import { createStyles, primitives, type SemanticToken, useTheme } from '../../chat';
import { State, States } from '../States';

/**
 * Pairs of text colour first and ground second; the link colour is there twice because it has to
 * be legible on both kinds of bubble.
 */
const TEXT_ON_GROUND: [SemanticToken, SemanticToken][] = [
  ['textPrimary', 'backgroundCoreApp'],
  ['accentPrimary', 'backgroundCoreApp'],
  ['chatTextIncoming', 'chatBgIncoming'],
  ['chatTextLink', 'chatBgIncoming'],
  ['chatTextOutgoing', 'chatBgOutgoing'],
  ['chatTextLink', 'chatBgOutgoing'],
  ['textPrimary', 'chatBgAttachmentOutgoing'],
];

/**
 * Cuts the name at its first capital or digit: 'chatBgIncoming' becomes 'chat' and 'textPrimary'
 * becomes 'text'. A name with neither stays whole.
 */
const familyOf = (token: string) => token.replace(/[A-Z\d].*/, '');

/**
 * The Set keeps the families in the order in which the theme first names them, and each token
 * falls into exactly one.
 */
export default function Colors() {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const tokens = Object.entries(semantics);
  const families = [...new Set(tokens.map(([token]) => familyOf(token)))];
  return (
    <States>
      <State name="Text on its ground">
        {TEXT_ON_GROUND.map(([text, ground]) => (
          <Text
            key={text + ground}
            style={[styles.sample, { backgroundColor: semantics[ground], color: semantics[text] }]}
          >
            {text} on {ground}
          </Text>
        ))}
      </State>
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

/**
 * The border keeps a swatch visible when its colour equals the page behind it. The automatic end
 * margin on the name pushes the value to the far edge.
 */
const useStyles = createStyles(({ semantics }) => ({
  sample: { borderRadius: primitives.radiusLg, padding: primitives.spacingSm },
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
