import { type PropsWithChildren, useId } from 'react';
import {
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { textBox } from '../../platform';
import { TEXTS } from '../texts';
import { s } from './styles';

/** The narrowest phone on which the app's name fits beside four buttons at their full size. */
const ROOMY_WIDTH = 360;
const LARGEST_TEXT = 1.2;

function useBarSize() {
  const { fontScale, width } = useWindowDimensions();
  return {
    isTight: width < ROOMY_WIDTH * Math.min(fontScale, LARGEST_TEXT),
    /** On a phone with large text the last buttons would stand beyond the screen's edge. */
    barText: { maxFontSizeMultiplier: width < ROOMY_WIDTH ? 1 : LARGEST_TEXT },
  };
}

/**
 * At a real keyboard the text box keeps the focus: after a call, whoever types on would start the next one with the
 * first space. A phone would open its keyboard again.
 */
const keepsTyping = () => (textBox.hasHardwareKeyboard() ? textBox.keepsFocus : undefined);

interface BarProps {
  title: string;
  /** Without it the bar has no back control. */
  onBack?: () => void;
  /** Makes the title pressable. */
  onTitle?: () => void;
}

/** The top bar; its children are `BarButton`s. */
export function Bar({ title, onBack, onTitle, children }: PropsWithChildren<BarProps>) {
  const { barText } = useBarSize();
  const titleBox = [styles.title, !onBack && styles.titleAtEdge];
  const titleText = (
    <Text
      {...barText}
      {...(!onTitle && { role: 'heading', 'aria-level': 1 })}
      numberOfLines={1}
      style={s.barTitle}
    >
      {title}
    </Text>
  );
  return (
    <View style={s.bar} {...keepsTyping()}>
      {onBack && (
        <BarControl label={TEXTS.back} onPress={onBack} style={styles.back}>
          <Text {...barText} style={s.back}>
            ‹
          </Text>
        </BarControl>
      )}
      {onTitle ? (
        <View role="heading" aria-level={1} style={[styles.heading, titleBox]}>
          <BarControl label={TEXTS.details(title)} onPress={onTitle} style={styles.titleControl}>
            {titleText}
          </BarControl>
        </View>
      ) : (
        <View style={titleBox}>{titleText}</View>
      )}
      {onBack ? <View style={styles.together}>{children}</View> : children}
    </View>
  );
}

interface BarButtonProps {
  /** What a screen reader says. */
  label: string;
  /** The short text that is shown. */
  icon: string;
  onPress: () => void;
}

export function BarButton({ label, icon, onPress }: BarButtonProps) {
  const id = useId();
  const { barText, isTight } = useBarSize();
  // The label stays as it is, so what the text says beyond it, such as a count, is read out after it.
  const saysMore = !label.toLowerCase().includes(icon.toLowerCase());
  const description = saysMore && { accessibilityHint: icon, 'aria-describedby': id };
  return (
    <BarControl
      {...description}
      label={label}
      onPress={onPress}
      style={[styles.button, isTight && styles.tightButton]}
    >
      <Text {...barText} id={id} style={[s.btnText, isTight && styles.tightText]}>
        {icon}
      </Text>
    </BarControl>
  );
}

type BarControlProps = PropsWithChildren<{ label: string; onPress: () => void; style: StyleProp<ViewStyle> }>;

/** The touch area is the control's own box, as high as the bar: a browser knows no `hitSlop`. */
function BarControl({ label, onPress, style, children, ...description }: BarControlProps) {
  return (
    <Pressable
      {...description}
      role="button"
      aria-label={label}
      onPress={() => onPress()}
      style={({ pressed }) => [styles.control, style, pressed && s.dimmed]}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  control: { alignSelf: 'stretch', minHeight: 44, justifyContent: 'center' },
  // The character stands low in its line.
  back: { width: 44, alignItems: 'center', paddingBottom: 6 },
  // Narrow, or a phone of 360 points cuts the app's name beside four buttons. On a zoomed page a chat's buttons go under
  // its name before they leave it two letters.
  title: { flex: 1, minWidth: 96, paddingEnd: 4 },
  // The app's name is short.
  titleAtEdge: { minWidth: 48, paddingStart: 10 },
  together: { alignSelf: 'stretch', flexDirection: 'row' },
  heading: { alignSelf: 'stretch' },
  titleControl: { flex: 1 },
  button: { paddingHorizontal: 10 },
  tightButton: { paddingHorizontal: 6 },
  tightText: { fontSize: 15 },
});
