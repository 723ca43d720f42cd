import { ConnectionQuality } from '../state/participants';

/** What one look at a link's statistics shows. Levels run from 0 to 1. */
export interface Reading {
  ownLevel: number;
  theirLevel: number;
  roundTripSeconds?: number;
  /** What the browser thinks that this phone can send. */
  roomKbps?: number;
  /** The share of this phone's sound that the other one last reported as lost. */
  loss: number;
  /** Rises with whatever comes from the other phone, also while neither sends sound or picture. */
  received: number;
  /** The shorter side of the camera's picture as it is sent, and 0 while none is. */
  lines: number;
}

const SPEAKING_LEVEL = 0.02;
/** Readings for which someone still counts as speaking, so that a breath does not end it. */
const SPEAKING_HOLD = 3;

export function readStats(report: RTCStatsReport): Reading {
  const reading: Reading = { ownLevel: 0, theirLevel: 0, loss: 0, received: 0, lines: 0 };
  let screenSound: string | undefined;
  report.forEach((entry) => {
    if (entry.type === 'candidate-pair') {
      const { bytesReceived = 0, requestsReceived = 0, responsesReceived = 0 } = entry;
      reading.received += bytesReceived + requestsReceived + responsesReceived;
    }
    if (entry.type === 'outbound-rtp' && entry.mid === '1' && entry.frameHeight)
      reading.lines = Math.min(entry.frameWidth, entry.frameHeight);
    if (entry.kind !== 'audio') return;
    // The microphone has the first transceiver; a shared screen's sound is nobody's speech.
    if (entry.type === 'inbound-rtp' && (entry.mid ?? '0') === '0')
      reading.theirLevel = entry.audioLevel ?? 0;
    if (entry.type === 'outbound-rtp' && entry.mid === '3') screenSound = entry.mediaSourceId;
    if (entry.type === 'remote-inbound-rtp') reading.loss = Math.max(reading.loss, entry.fractionLost ?? 0);
  });
  report.forEach((entry, id) => {
    if (entry.type === 'media-source' && entry.kind === 'audio' && id !== screenSound)
      reading.ownLevel = Math.max(reading.ownLevel, entry.audioLevel ?? 0);
    if (entry.type !== 'transport') return;
    const path = report.get(entry.selectedCandidatePairId);
    reading.roundTripSeconds = path?.currentRoundTripTime;
    if (path?.availableOutgoingBitrate) reading.roomKbps = path.availableOutgoingBitrate / 1000;
  });
  return reading;
}

export function qualityOf({
  loss,
  roundTripSeconds = 0,
}: Pick<Reading, 'loss' | 'roundTripSeconds'>): ConnectionQuality {
  if (loss > 0.1 || roundTripSeconds > 0.6) return ConnectionQuality.POOR;
  return loss > 0.03 || roundTripSeconds > 0.3 ? ConnectionQuality.GOOD : ConnectionQuality.EXCELLENT;
}

export interface Speakers {
  /** For each speaking session, the readings for which it still counts. */
  speaking: Map<string, number>;
  dominant?: string;
}

export const NO_SPEAKERS: Speakers = { speaking: new Map() };

/** The dominant speaker keeps the floor through silence, and loses it only when they pause while another speaks. */
export function nextSpeakers(previous: Speakers, levels: Map<string, number>): Speakers {
  const speaking = new Map<string, number>();
  for (const [sessionId, level] of levels) {
    const left = level >= SPEAKING_LEVEL ? SPEAKING_HOLD : (previous.speaking.get(sessionId) ?? 0) - 1;
    if (left > 0) speaking.set(sessionId, left);
  }
  if (previous.dominant && speaking.has(previous.dominant)) return { speaking, dominant: previous.dominant };
  const [loudest] = [...speaking.keys()].sort((a, b) => (levels.get(b) ?? 0) - (levels.get(a) ?? 0));
  return { speaking, dominant: loudest ?? previous.dominant };
}
