/** The kit's version, as it is reported to the message service. */
export const version = '10.4.0';

/** Where a developer reads how the kit's providers are set up. */
export const DOCUMENTATION_ADDRESS = 'chat/README.md';

export const ONE_SECOND_IN_MILLISECONDS = 1000;

/** How many options a poll in a message lists before it offers the rest behind a button. */
export const defaultPollOptionCount = 5;

/** @public How many suggestions an app's own search may start from. */
export const defaultAutoCompleteSuggestionsLimit = 10;

/** @public Finds everybody, for an app that mentions people outside the chat. */
export const defaultMentionAllAppUsersQuery = { filters: {}, options: {}, sort: {} };

/** How long the kit's notifications show. One without a duration would stay, and hide every later one. */
export const NOTICE_DURATION_MS = 3000;
