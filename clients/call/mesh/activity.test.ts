import { ConnectionQuality } from '../state/participants';
import { NO_SPEAKERS, nextSpeakers, qualityOf, readStats } from './activity';

const { EXCELLENT, GOOD, POOR } = ConnectionQuality;

test("a link's statistics are read for the microphone and the path in use", () => {
  const report = Object.entries({
    voice: { type: 'inbound-rtp', kind: 'audio', mid: '0', audioLevel: 0.2 },
    camera: { type: 'outbound-rtp', kind: 'video', mid: '1', frameWidth: 640, frameHeight: 360 },
    film: { type: 'inbound-rtp', kind: 'audio', mid: '3', audioLevel: 0.9 },
    microphone: { type: 'media-source', kind: 'audio', audioLevel: 0.4 },
    ownVoice: { type: 'outbound-rtp', kind: 'audio', mid: '0', mediaSourceId: 'microphone' },
    ownScreen: { type: 'media-source', kind: 'audio', audioLevel: 0.8 },
    ownFilm: { type: 'outbound-rtp', kind: 'audio', mid: '3', mediaSourceId: 'ownScreen' },
    soundLoss: { type: 'remote-inbound-rtp', kind: 'audio', fractionLost: 0.05 },
    pictureLoss: { type: 'remote-inbound-rtp', kind: 'video', fractionLost: 0.5 },
    used: {
      type: 'candidate-pair',
      currentRoundTripTime: 0.1,
      availableOutgoingBitrate: 300_000,
      bytesReceived: 900,
      responsesReceived: 3,
    },
    spare: { type: 'candidate-pair', currentRoundTripTime: 2, requestsReceived: 1 },
    transport: { type: 'transport', selectedCandidatePairId: 'used' },
  });
  expect(readStats(new Map(report))).toEqual({
    ownLevel: 0.4,
    theirLevel: 0.2,
    loss: 0.05,
    roundTripSeconds: 0.1,
    lines: 360,
    received: 904,
    roomKbps: 300,
  });
});

test.each([
  [0, undefined, EXCELLENT],
  [0.05, 0.1, GOOD],
  [0, 0.4, GOOD],
  [0.2, 0.1, POOR],
  [0, 0.8, POOR],
])('a loss of %s and a round trip of %s seconds are of quality %s', (loss, roundTripSeconds, quality) => {
  expect(qualityOf({ loss, roundTripSeconds })).toBe(quality);
});

test('the floor goes to the louder one, and passes on only after a pause longer than a breath', () => {
  let speakers = NO_SPEAKERS;
  const hear = (anna: number, ben: number) => {
    speakers = nextSpeakers(speakers, new Map(Object.entries({ anna, ben })));
    return speakers.dominant;
  };
  expect([hear(0.01, 0), hear(0.1, 0.3), hear(0.9, 0.1)]).toEqual([undefined, 'ben', 'ben']);
  expect([hear(0.9, 0), hear(0.9, 0), hear(0.9, 0)]).toEqual(['ben', 'ben', 'anna']);
});
