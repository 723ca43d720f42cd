import { createScopedContext, useRequiredContext, withDocumentation } from './scopedContext';

/** The kit's flag for each capability that the service may grant in a channel. */
export const allOwnCapabilities = {
  banChannelMembers: 'ban-channel-members',
  castPollVote: 'cast-poll-vote',
  deleteAnyMessage: 'delete-any-message',
  deleteOwnMessage: 'delete-own-message',
  flagMessage: 'flag-message',
  pinMessage: 'pin-message',
  queryPollVotes: 'query-poll-votes',
  quoteMessage: 'quote-message',
  readEvents: 'read-events',
  sendLinks: 'send-links',
  sendMessage: 'send-message',
  sendPoll: 'send-poll',
  sendReaction: 'send-reaction',
  sendReply: 'send-reply',
  sendTypingEvents: 'send-typing-events',
  updateAnyMessage: 'update-any-message',
  updateChannelMembers: 'update-channel-members',
  updateOwnMessage: 'update-own-message',
  uploadFile: 'upload-file',
} as const;

export type OwnCapability = keyof typeof allOwnCapabilities;
export type OwnCapabilitiesContextValue = Record<OwnCapability, boolean>;

const MISSING = withDocumentation(
  'The useOwnCapabilitiesContext hook was called outside the Channel Component. Make sure you have configured Channel component correctly',
);

export const OwnCapabilitiesContext =
  createScopedContext<OwnCapabilitiesContextValue>('OwnCapabilitiesContext');
export const OwnCapabilitiesProvider = OwnCapabilitiesContext.Provider;
export const useOwnCapabilitiesContext = () => useRequiredContext(OwnCapabilitiesContext, MISSING);
