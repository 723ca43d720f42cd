export { getPlayableVideoUrl } from './helpers/getPlayableVideoUrl';
export { MessageAuthor, type MessageAuthorProps } from './MessageAuthor';
export { MessageBlocked, type MessageBlockedProps } from './MessageBlocked';
export { type MessageOperations, useMessageOperations } from './useMessageOperations';
