import {
  type CallRecord,
  type CallSettings,
  type CallType,
  type Capability,
  OwnCapability,
  TrackType,
} from './records';

// Media pass the server by, so the service and each phone both apply these rules.

const CAPABILITY_FOR: Record<TrackType, Capability> = {
  [TrackType.AUDIO]: OwnCapability.SEND_AUDIO,
  [TrackType.VIDEO]: OwnCapability.SEND_VIDEO,
  [TrackType.SCREEN_SHARE]: OwnCapability.SCREENSHARE,
  [TrackType.SCREEN_SHARE_AUDIO]: OwnCapability.SCREENSHARE,
};

export function firstCapabilities(type: CallType, isHost: boolean): Capability[] {
  const { SEND_AUDIO, SEND_VIDEO, SCREENSHARE, CREATE_REACTION } = OwnCapability;
  if (isHost) return Object.values(OwnCapability);
  return type === 'livestream' ? [CREATE_REACTION] : [SEND_AUDIO, SEND_VIDEO, SCREENSHARE, CREATE_REACTION];
}

export const isLive = (call: CallRecord): boolean => Boolean(call.live_started_at && !call.live_ended_at);

export function sendableTracks(settings: CallSettings, capabilities: Capability[]): TrackType[] {
  const isOffered = (type: TrackType) =>
    type === TrackType.AUDIO || (type === TrackType.VIDEO ? settings.video : settings.screensharing).enabled;
  return Object.values(TrackType).filter(
    (type) => isOffered(type) && capabilities.includes(CAPABILITY_FOR[type]),
  );
}

/** Whether two people's phones connect: two viewers have nothing to exchange, and none sees what is backstage. */
export function areLinked(
  settings: CallSettings,
  live: boolean,
  pair: [Capability[], Capability[]],
): boolean {
  const isBackstage = settings.backstage.enabled && !live;
  if (isBackstage && !pair.every((held) => held.includes(OwnCapability.JOIN_BACKSTAGE))) return false;
  return pair.some((held) => sendableTracks(settings, held).length > 0);
}
