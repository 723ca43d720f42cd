import { API_PATH } from '../clients/protocol';
import { pageOrigin } from '../platform';

/** A browser talks to the server that served it; a phone build is told its address. Empty: no server yet. */
export const SERVER_ORIGIN = pageOrigin ?? (process.env.EXPO_PUBLIC_VINTO_URL ?? '').replace(/\/+$/, '');

export const SERVER = SERVER_ORIGIN && SERVER_ORIGIN + API_PATH;

/** When not empty: the address of a message service for tests, used in place of the server's own. */
export const TEST_DRAVEL = process.env.EXPO_PUBLIC_TEST_DRAVEL ?? '';

export const PUSH_NAME = 'vinto-android';
