/*
 * Sets out the component slots of the message overlay, with the props that each one takes, and
 * fills them with the default components. The props types come from the components themselves, so
 * a change to a default's props changes what a replacement has to accept.
 */
import type { ComponentType } from 'react';
import type { Piece } from '../root/components/Piece';
import { DefaultMessageOverlayBackground } from './layer/DefaultMessageOverlayBackground';
import type { MessageActionsProps } from './layer/LiftedHosts';
import { MessageActionList, type MessageActionListProps } from './menu/MessageActionList';
import { MessageActionListItem, type MessageActionListItemProps } from './menu/MessageActionListItem';
import { MessageReactionPicker, type MessageReactionPickerProps } from './reactions/MessageReactionPicker';
import { MessageUserReactions, type MessageUserReactionsProps } from './who-reacted/MessageUserReactions';
import {
  MessageUserReactionsAvatar,
  type MessageUserReactionsAvatarProps,
} from './who-reacted/MessageUserReactionsAvatar';
import {
  MessageUserReactionsItem,
  type MessageUserReactionsItemProps,
} from './who-reacted/MessageUserReactionsItem';

export interface OverlaySlots {
  MessageActionList: ComponentType<MessageActionListProps>;
  MessageActionListItem: ComponentType<MessageActionListItemProps>;
  /** Drawn in place of the overlay's three portal hosts; it must offer hosts of the same names. */
  MessageActions?: ComponentType<MessageActionsProps>;
  /**
   * Declared without props, so a component that requires any does not fit this slot.
   */
  MessageOverlayBackground: ComponentType;
  MessageReactionPicker: ComponentType<MessageReactionPickerProps>;
  MessageUserReactions: Piece<MessageUserReactionsProps, 'message' | 'selectedReaction'>;
  MessageUserReactionsAvatar: ComponentType<MessageUserReactionsAvatarProps>;
  MessageUserReactionsItem: ComponentType<MessageUserReactionsItemProps>;
}

/**
 * MessageActions is absent because it is the one optional slot, so whoever reads it has to allow
 * for undefined. The annotation makes the compiler report any other slot that is left without a
 * default.
 */
export const overlaySlots: OverlaySlots = {
  MessageActionList,
  MessageActionListItem,
  MessageOverlayBackground: DefaultMessageOverlayBackground,
  MessageReactionPicker,
  MessageUserReactions,
  MessageUserReactionsAvatar,
  MessageUserReactionsItem,
};
