import { mergeThemes } from '../chat';
import { chatStyleFor } from './chatStyle';

function luminance(hex: string) {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => {
    const share = Number.parseInt(hex.slice(at, at + 2), 16) / 255;
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrast(color: string, ground: string) {
  const lights = [color, ground].map((hex) => luminance(hex) + 0.05);
  return Math.max(...lights) / Math.min(...lights);
}

describe.each(['light', 'dark'] as const)('on a %s phone', (scheme) => {
  const { semantics } = mergeThemes({ scheme, style: chatStyleFor(scheme) });

  test.each([
    ['chatTextLink', 'chatBgIncoming'],
    ['chatTextLink', 'chatBgOutgoing'],
    ['chatTextMention', 'chatBgIncoming'],
    ['chatTextOutgoing', 'chatBgOutgoing'],
    ['textPrimary', 'chatBgAttachmentOutgoing'],
    ['accentPrimary', 'backgroundCoreApp'],
    ['buttonPrimaryText', 'backgroundCoreApp'],
    ['textOnAccent', 'badgeBgPrimary'],
  ] as const)('%s can be read on %s', (text, ground) => {
    expect(contrast(semantics[text], semantics[ground])).toBeGreaterThan(4.4);
  });

  test.each(['Incoming', 'Outgoing'] as const)(
    'the bar of a poll option without votes looks empty: %s',
    (side) => {
      const track = semantics[`chatPollProgressTrack${side}`];
      const fromBubble = contrast(track, semantics[`chatBg${side}`]);
      expect(contrast(semantics[`chatPollProgressFill${side}`], track)).toBeGreaterThan(2 * fromBubble);
    },
  );
});
