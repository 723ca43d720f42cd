/*
 * Draws a round picture and falls back on a placeholder. The outer component owns the frame with
 * its label and styles, and mounts the picture only when there is an address; the picture
 * remembers by itself whether loading failed.
 */
import { type ReactNode, useState } from 'react';
import type { ColorValue, StyleProp, ViewStyle } from 'react-native';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { Box } from '../box/Box';
import { round } from '../shapes';
import { type AvatarSize, avatarSizes } from './sizes';

export interface AvatarProps {
  /** Wins over the label made from `name`. */
  accessibilityLabel?: string;
  /**
   * Replaces the theme's default fill, behind a picture and a placeholder alike.
   */
  backgroundColor?: ColorValue;
  /**
   * Null, undefined and an empty string all lead to the placeholder.
   */
  imageUrl?: string | null;
  /** Whose picture this is, for screen readers. */
  name?: string;
  /** Drawn when there is no picture, or it failed to load. */
  placeholder?: ReactNode;
  showBorder?: boolean;
  size: AvatarSize;
  style?: StyleProp<ViewStyle>;
}

/** Keyed by its address, so that a failure is forgotten with the address. */
function Picture({ placeholder, size, uri }: Pick<AvatarProps, 'placeholder' | 'size'> & { uri: string }) {
  const styles = useStyles();
  const { ImageComponent } = useComponentsContext();
  const [hasFailed, setHasFailed] = useState(false);
  const onError = useStableCallback(() => setHasFailed(true));
  // With no placeholder given, nothing is drawn here and the frame shows its bare fill.
  if (hasFailed) return placeholder;
  // Hidden from screen readers, because the frame around it carries the label.
  return (
    <ImageComponent
      aria-hidden
      onError={onError}
      source={{ uri }}
      style={[styles.image, avatarSizes[size]]}
    />
  );
}

export function Avatar({
  accessibilityLabel,
  backgroundColor,
  imageUrl,
  name,
  placeholder,
  showBorder,
  size,
  style,
}: AvatarProps) {
  const styles = useStyles();
  // Runs without a name too, since hooks must be called on every render; the result is then
  // dropped.
  const labelFromName = useA11yLabel('avatar.accessibilityLabel', { name: name ?? '' });
  // An empty accessibilityLabel passes the ?? and leaves the avatar without a label, even when it
  // has a name.
  const label = accessibilityLabel ?? (name ? labelFromName : undefined);

  // Later styles win, so the caller's style can override the size, the fill and the border.
  return (
    <Box
      {...(label ? { 'aria-label': label, accessible: true, role: 'img' } : undefined)}
      style={[
        styles.container,
        avatarSizes[size],
        backgroundColor ? { backgroundColor } : styles.fill,
        showBorder && styles.border,
        style,
      ]}
      testID="avatar-image"
    >
      {imageUrl ? (
        <Picture key={imageUrl} placeholder={placeholder} size={size} uri={imageUrl} />
      ) : (
        placeholder
      )}
    </Box>
  );
}

/**
 * The theme's slots are spread after the defaults, so a theme can change the border's colour and
 * width or the clipping of the frame.
 */
const useStyles = createStyles(({ avatar, semantics }) => ({
  border: { borderColor: semantics.borderCoreOpacitySubtle, borderWidth: 1, ...avatar.border },
  container: { ...round, overflow: 'hidden', ...avatar.container },
  fill: { backgroundColor: semantics.avatarBgDefault },
  image: avatar.image,
}));
