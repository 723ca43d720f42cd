/*
 * Names the parts of the poll screens that an app can replace, and gives the built-in component
 * for those that have one. Screens draw these parts through the components context, so a
 * replacement must accept the props typed here.
 */
import type { ComponentType } from 'react';
import { PollHeader } from './card/Poll';
import { PollAllOptionsContent, type PollAllOptionsContentProps } from './card/PollAllOptions';
import { PollButtons } from './card/PollButtons';
import { PollAnswersListContent, type PollAnswersListContentProps } from './comments/PollAnswersList';
import {
  PollOptionFullResultsContent,
  type PollOptionFullResultsContentProps,
} from './results/PollOptionFullResults';
import { PollResultsContent, type PollResultsContentProps } from './results/PollResults';

export interface PollSlots {
  /** Drawn in place of the form of a new poll. */
  CreatePollContent?: ComponentType;
  PollAllOptionsContent: ComponentType<PollAllOptionsContentProps>;
  PollAnswersListContent: ComponentType<PollAnswersListContentProps>;
  PollButtons: ComponentType;
  /** Drawn in place of the card, inside the poll's providers. */
  PollContent?: ComponentType;
  PollHeader: ComponentType;
  PollOptionFullResultsContent: ComponentType<PollOptionFullResultsContentProps>;
  PollResultsContent: ComponentType<PollResultsContentProps>;
}

/**
 * The two optional slots have no default here. The card is drawn as usual when `PollContent` is
 * absent or null.
 */
export const pollSlots: PollSlots = {
  PollAllOptionsContent,
  PollAnswersListContent,
  PollButtons,
  PollHeader,
  PollOptionFullResultsContent,
  PollResultsContent,
};
