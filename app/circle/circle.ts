import { StateStore } from '../../clients/chat';
import { deviceName, secureStorage } from '../../platform';
import { SERVER } from '../buildSettings';
import { createSaved } from './saved';
import { chatTokenFrom, createServer } from './server';

export const saved = createSaved(secureStorage);

export const server = createServer({ address: SERVER, device: deviceName, saved });

/** Changes whenever the stored session turns out to be that of somebody other than a client's user. */
export const otherUserSeen = new StateStore({});

/** A token for the service clients of this user, and never one of another. */
export const freshToken = (userId: string) => chatTokenFrom(server, userId, () => otherUserSeen.next({}));
