import { deviceName, secureStorage } from '../../platform';
import { SERVER } from '../buildSettings';
import { createSaved } from './saved';
import { chatTokenFrom, createServer } from './server';

export const saved = createSaved(secureStorage);

export const server = createServer({ address: SERVER, device: deviceName, saved });

/** The token provider of the service clients. */
export const freshToken = () => chatTokenFrom(server);
