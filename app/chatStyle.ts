import type { ThemeStyle } from '../chat';

const palette = {
  wine50: '#FBF1F3',
  wine100: '#F6E1E6',
  wine150: '#EFCFD7',
  wine200: '#E4B4C0',
  wine300: '#D08A9C',
  wine400: '#B45873',
  wine500: '#7A1030',
  wine600: '#6B0D2A',
  wine700: '#5C0B24',
  wine800: '#4D091E',
  wine900: '#3A0716',
  peach: '#F3DCC9',
  mauve: '#E7D3DF',
  blush: '#F0D9D0',
  sand: '#E9DCCB',
};

/**
 * Vinto's colours for the chat kit. A `style` is laid over colours that are already resolved, so every token that
 * would derive from the brand scale is named.
 */
export const chatStyle = {
  semantics: {
    accentPrimary: palette.wine500,
    badgeBgPrimary: palette.wine500,
    borderUtilityActive: palette.wine500,
    brand500: palette.wine500,
    buttonPrimaryBg: palette.wine500,
    buttonPrimaryText: palette.wine500,
    controlCheckboxBgSelected: palette.wine500,
    controlPlaybackThumbBgActive: palette.wine500,
    controlProgressBarFillAudio: palette.wine500,
    controlRadioButtonBgSelected: palette.wine500,
    controlRadioCheckBgSelected: palette.wine500,
    controlToggleSwitchBgSelected: palette.wine500,
    messageBubbleTextLink: palette.wine500,
    messageBubbleTextMention: palette.wine500,
    messageBubbleTextMentionBroadcast: palette.wine500,
    messageBubbleTextMentionGroup: palette.wine500,
    messageBubbleTextMentionRole: palette.wine500,
    messageBubbleTextMentionUser: palette.wine500,
    messageBubbleTextRead: palette.wine500,
    pollProgressFillOutgoing: palette.wine500,
    systemCaret: palette.wine500,
    tabIndicator: palette.wine500,
    tabTextSelected: palette.wine500,
    textLink: palette.wine500,
    waveformBarPlaying: palette.wine500,
    chatTextLink: palette.wine500,
    chatTextMention: palette.wine500,
    chatTextMentionBroadcast: palette.wine500,
    chatTextMentionGroup: palette.wine500,
    chatTextMentionRole: palette.wine500,
    chatTextMentionUser: palette.wine500,
    chatTextRead: palette.wine500,
    chatPollProgressFillOutgoing: palette.wine500,
    chatWaveformBarPlaying: palette.wine500,
    inputSendIcon: palette.wine500,

    accentPrimarySubtle: palette.wine50,
    backgroundUtilityInfoSubtle: palette.wine50,
    brand50: palette.wine50,

    avatarBgDefault: palette.wine150,
    borderUtilityFocused: palette.wine150,
    brand150: palette.wine150,
    labelBgPrimary: palette.wine150,
    messageBubbleBgAttachmentOutgoing: palette.wine150,
    threadConnectorOutgoing: palette.wine150,
    chatBgAttachmentOutgoing: palette.wine150,
    chatThreadConnectorOutgoing: palette.wine150,
    avatarPaletteBg1: palette.wine150,

    avatarTextDefault: palette.wine900,
    brand900: palette.wine900,
    labelTextPrimary: palette.wine900,
    messageBubbleTextOutgoing: palette.wine900,
    chatTextOutgoing: palette.wine900,
    avatarPaletteText1: palette.wine900,
    avatarPaletteText2: palette.wine900,
    avatarPaletteText3: palette.wine900,
    avatarPaletteText4: palette.wine900,
    avatarPaletteText5: palette.wine900,

    brand100: palette.wine100,
    messageBubbleBgOutgoing: palette.wine100,
    messageBubbleBorderOutgoing: palette.wine100,
    chatBgOutgoing: palette.wine100,
    chatBorderOutgoing: palette.wine100,

    brand200: palette.wine200,
    buttonPrimaryBorder: palette.wine200,
    pollProgressTrackOutgoing: palette.wine200,
    chatPollProgressTrackOutgoing: palette.wine200,

    brand300: palette.wine300,
    messageBubbleBorderOnChatOutgoing: palette.wine300,
    chatBorderOnChatOutgoing: palette.wine300,

    brand400: palette.wine400,
    indicatorMicrophoneLevelBarActive: palette.wine400,
    indicatorSoundIndicatorSpeaking: palette.wine400,
    replyIndicatorOutgoing: palette.wine400,
    chatReplyIndicatorOutgoing: palette.wine400,

    brand600: palette.wine600,

    brand700: palette.wine700,

    brand800: palette.wine800,

    avatarPaletteBg2: palette.peach,

    avatarPaletteBg3: palette.mauve,

    avatarPaletteBg4: palette.blush,

    avatarPaletteBg5: palette.sand,
  },
} satisfies ThemeStyle;

// Wine on a dark ground cannot be read, and no one link colour stands out on a dark and on a pale bubble. So on a
// dark phone one's own bubbles turn dark too, and what is drawn in the accent takes a lighter step of the scale.
const DARK_STEPS: Record<string, string> = {
  [palette.wine50]: palette.wine900,
  [palette.wine100]: palette.wine800,
  [palette.wine150]: palette.wine600,
  [palette.wine200]: palette.wine400,
  [palette.wine300]: palette.wine400,
  [palette.wine400]: palette.wine300,
  [palette.wine500]: palette.wine300,
  [palette.wine900]: palette.wine50,
};

function darkColor(token: string, color: string) {
  // Avatars bring their own ground, and the scale itself is no role.
  if (/^(avatar|brand)/.test(token)) return color;
  // These fills carry white text or marks.
  if (/^(accentPrimary|badgeBgPrimary|buttonPrimaryBg|control\w+BgSelected)$/.test(token))
    return palette.wine400;
  if (/Text(Link|Mention)/.test(token)) return palette.wine200;
  // A lighter track looks like a full bar.
  if (/ProgressTrack/.test(token)) return palette.wine600;
  return DARK_STEPS[color] ?? color;
}

const darkChatStyle: ThemeStyle = {
  semantics: {
    ...Object.fromEntries(
      Object.entries(chatStyle.semantics).map(([token, color]) => [token, darkColor(token, color)]),
    ),
    // The kit's rust, which marks the first unread message, looks like an alarm beside wine.
    backgroundCoreHighlight: palette.wine900,
  },
};

export const chatStyleFor = (scheme: string | null | undefined): ThemeStyle =>
  scheme === 'dark' ? darkChatStyle : chatStyle;
