/*
 * Declares what clients may ask about people, their settings and their devices. Each entry pairs a
 * schema with a handler, wrapped according to whether it reads or writes; storing is left to the
 * user store and to push.
 */
import { z } from 'zod';
import { Refused } from '../../core/errors';
import { PUSH_ADDRESS } from '../../push/Push';
import { id, onMessage, picture } from '../fields';
import { alwaysWriting, reading, writing } from '../operation';
import { SETTINGS } from '../settings';
import { setRelation, setUserImage } from './store';

/**
 * The settings are copied at the top level only, so their arrays are shared between answers and
 * must not be changed in place.
 */
export const userOperations = {
  getAppSettings: reading(z.object({}), () => ({ settings: { ...SETTINGS } })),

  updateUser: writing(
    z.object({ id, set: z.strictObject({ image: picture }, 'Only your picture can be changed here.') }),
    (service, request, { userId }) => {
      // The id is the client's claim, while userId comes from authentication, so they are compared
      // before anything is stored.
      if (request.id !== userId) throw new Refused(403, 'You can only change your own picture.');
      service.files.requireOwnPicture(userId, request.set.image);
      setUserImage(service, userId, request.set.image);
    },
  ),

  createDevice: alwaysWriting(PUSH_ADDRESS, ({ push }, device, { phoneId }) =>
    push.register(phoneId, device),
  ),

  setBlocked: alwaysWriting(z.object({ user_id: id, blocked: z.boolean() }), (service, request, { userId }) =>
    setRelation(service, userId, 'block', request.user_id, request.blocked),
  ),

  setUserMuted: alwaysWriting(z.object({ user_id: id, muted: z.boolean() }), (service, request, { userId }) =>
    setRelation(service, userId, 'mute', request.user_id, request.muted),
  ),

  // Nobody in a circle holds the capabilities for these two.
  setBanned: reading(z.object({ user_id: id, banned: z.boolean() }), () => {
    throw new Refused(403, 'People cannot be banned here. You can block them instead.');
  }),

  flagMessage: reading(onMessage, () => {
    throw new Refused(403, 'Messages cannot be reported here. Talk to the admin instead.');
  }),
};
