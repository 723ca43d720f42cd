import { mergeThemes } from '../chat';
import { chatStyleFor } from './chatStyle';

function luminance(hex: string) {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => {
    const share = Number.parseInt(hex.slice(at, at + 2), 16) / 255;
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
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
    const lights = [text, ground].map((token) => luminance(semantics[token]) + 0.05);
    expect(Math.max(...lights) / Math.min(...lights)).toBeGreaterThan(4.4);
  });
});
