import { z } from 'zod';
import { type CallClientFrame, OwnCapability, TrackType } from '../../clients/protocol';
import { type Takes, taking } from '../core/request';

const MAX_MEMBERS = 200;
const MAX_CUSTOM_LENGTH = 1000;

const CID = z.string().regex(/^(default|livestream):[\w-]{1,64}$/);
export const USER_ID = z.string().max(64);
export const IN_CALL = z.object({ cid: CID });
export const IN_SESSION = IN_CALL.extend({ session_id: z.string().regex(/^[a-z0-9][\w-]{0,63}$/i) });
export const PERMISSIONS = z.array(z.enum(OwnCapability)).min(1).max(10);

const SIDE = z.int().min(1).max(4096);

export const NEW_CALL = z.object({
  members: z
    .array(z.object({ user_id: USER_ID }))
    .max(MAX_MEMBERS)
    .optional(),
  starts_at: z.iso.datetime({ offset: true }).optional(),
  settings_override: z
    .object({
      audio: z
        .object({ mic_default_on: z.boolean(), default_device: z.enum(['speaker', 'earpiece']) })
        .partial(),
      video: z
        .object({
          enabled: z.boolean(),
          camera_default_on: z.boolean(),
          target_resolution: z.object({ width: SIDE, height: SIDE }),
        })
        .partial(),
      screensharing: z.object({ enabled: z.boolean() }).partial(),
      backstage: z.object({ enabled: z.boolean(), join_ahead_time_seconds: z.int().min(0) }).partial(),
    })
    .partial()
    .optional(),
});

export const REACTION = z.object({
  type: z.string().max(64),
  emoji_code: z.string().max(64),
  custom: z
    .record(z.string(), z.unknown())
    .refine((custom) => JSON.stringify(custom).length <= MAX_CUSTOM_LENGTH)
    .optional(),
});

const VIDEO_TYPE = z.literal([TrackType.VIDEO, TrackType.SCREEN_SHARE]);

const SIGNAL = z.discriminatedUnion('type', [
  z.object({ type: z.literal(['offer', 'answer']), sdp: z.string(), round: z.int() }),
  z.object({
    type: z.literal('candidate'),
    candidate: z.string(),
    sdpMid: z.string().nullish(),
    sdpMLineIndex: z.int().nullish(),
  }),
  z.object({ type: z.literal('restart') }),
  z.object({
    type: z.literal('video'),
    wanted: z.partialRecord(VIDEO_TYPE, z.int().min(0)),
    paused: z.array(VIDEO_TYPE).max(2),
  }),
]);

export const FRAMES: Takes<CallClientFrame> = taking(
  z.discriminatedUnion('type', [
    z.object({
      type: z.literal('hello'),
      key: z.string(),
      token: z.string(),
      host: z.string().regex(/^[\w.:-]{1,253}$/),
      is_new: z.boolean().optional(),
    }),
    z.object({ type: z.literal('ping') }),
    z.object({ type: z.literal('request'), id: z.int(), name: z.string(), body: z.unknown() }),
    z.object({ type: z.literal('signal'), cid: CID, to: z.int(), signal: SIGNAL }),
  ]),
);
