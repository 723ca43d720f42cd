import type { ImageStyle, TextStyle } from 'react-native';
import type { IconProps } from '../../ui/icons/IconProps';

/** Style properties that fit a view, a text and an image alike. */
export type StyleSlot = TextStyle & ImageStyle;

/** Styles by the name of the markdown element that they apply to. */
export type MarkdownStyleSlots = Record<string, StyleSlot>;

/** Style slots that are empty by default. */
export function slots<Name extends string>(...names: Name[]) {
  return Object.fromEntries(names.map((name) => [name, {}])) as Record<Name, StyleSlot>;
}

/** Slots that hold an icon's inputs, which the view spreads over its own. */
export function iconSlots<Name extends string>(...names: Name[]) {
  return slots(...names) as Record<Name, IconProps>;
}

export const slot = (defaults: StyleSlot) => defaults;

export const markdownStyles = (defaults: MarkdownStyleSlots) => defaults;
