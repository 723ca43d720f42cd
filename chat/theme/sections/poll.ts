/*
 * Builds the tree of style slots for polls, grouped by the part that they style. The leaves are
 * empty records, so the tree brings names and types but no styling of its own.
 */
import { slots } from './styleSlots';

/**
 * Where a group has both slots and subgroups, the slots are spread beside the subgroups:
 * createContent.sendButton is a slot, while createContent.name.input lies one level deeper. A
 * subgroup written after the spread would replace a slot of the same name, so names within one
 * group must differ. Each call of slots makes new records, hence the title of addComment and the
 * title of anonymousPoll are separate objects although their names match.
 */
export const poll = {
  allOptions: slots('listContainer', 'titleContainer', 'titleText', 'wrapper'),
  answersList: {
    ...slots('container', 'contentContainer'),
    item: slots('answerText', 'container', 'infoContainer', 'userInfoContainer', 'wrapper'),
  },
  button: slots('container', 'text'),
  createContent: {
    ...slots('headerContainer', 'optionCardWrapper', 'scrollView', 'sendButton'),
    addComment: slots('title', 'description', 'wrapper', 'optionCardContent', 'optionCardSwitch'),
    anonymousPoll: slots('title', 'description', 'wrapper', 'optionCardContent', 'optionCardSwitch'),
    maxVotes: slots('input', 'validationText', 'wrapper'),
    multipleAnswers: slots(
      'row',
      'description',
      'input',
      'optionCardContent',
      'optionCardSwitch',
      'settingsWrapper',
      'title',
      'optionCard',
      'wrapper',
    ),
    name: slots('input', 'title'),
    pollOptions: {
      ...slots('container', 'title'),
      addOption: slots('text', 'wrapper'),
      optionStyle: slots('content', 'validationErrorContainer', 'input', 'validationErrorText', 'wrapper'),
    },
    suggestOption: slots('title', 'description', 'wrapper', 'optionCardContent', 'optionCardSwitch'),
  },
  fullResults: slots('container', 'contentContainer', 'headerContainer', 'headerText', 'headerTitle'),
  inputDialog: slots('button', 'buttonContainer', 'container', 'input', 'title', 'transparentContainer'),
  message: {
    ...slots('container', 'optionsWrapper'),
    header: slots('subtitle', 'title'),
    option: slots(
      'container',
      'info',
      'header',
      'text',
      'progressBarContainer',
      'progressBar',
      'votesContainer',
      'votesText',
      'wrapper',
      'voteButtonContainer',
    ),
  },
  modalHeader: slots('container', 'title'),
  results: {
    ...slots('container', 'scrollView', 'title', 'titleMeta'),
    item: slots('container', 'headerContainer', 'title', 'titleMeta', 'voteCount'),
    vote: slots('container', 'dateText', 'userName'),
  },
};
