import type { ComponentType } from 'react';
import { Poll, PollHeader, type PollProps } from './card/Poll';
import { PollAllOptionsContent, type PollAllOptionsContentProps } from './card/PollAllOptions';
import { PollButtons } from './card/PollButtons';
import { PollAnswersListContent, type PollAnswersListContentProps } from './comments/PollAnswersList';
import { CreatePoll, type CreatePollProps } from './create/CreatePoll';
import { PollModal, type PollModalProps } from './dialogs/PollModal';
import {
  PollOptionFullResultsContent,
  type PollOptionFullResultsContentProps,
} from './results/PollOptionFullResults';
import { PollResultsContent, type PollResultsContentProps } from './results/PollResults';

export interface PollSlots {
  CreatePoll: ComponentType<CreatePollProps>;
  /** Drawn in place of the form of a new poll. */
  CreatePollContent?: ComponentType;
  Poll: ComponentType<PollProps>;
  PollAllOptionsContent: ComponentType<PollAllOptionsContentProps>;
  PollAnswersListContent: ComponentType<PollAnswersListContentProps>;
  PollButtons: ComponentType;
  /** Drawn in place of the card, inside the poll's providers. */
  PollContent?: ComponentType;
  PollHeader: ComponentType;
  /** The modal in which the composer shows `CreatePoll`. */
  PollModal: ComponentType<PollModalProps>;
  PollOptionFullResultsContent: ComponentType<PollOptionFullResultsContentProps>;
  PollResultsContent: ComponentType<PollResultsContentProps>;
}

export const pollSlots: PollSlots = {
  CreatePoll,
  Poll,
  PollAllOptionsContent,
  PollAnswersListContent,
  PollButtons,
  PollHeader,
  PollModal,
  PollOptionFullResultsContent,
  PollResultsContent,
};
