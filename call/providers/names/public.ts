export { generateCallTitle, generateParticipantTitle, getInitialsOfName } from './names';
