/*
 * Compares the names that the entry hands out at run time with a written list, so that an export
 * cannot appear or vanish unnoticed. The groups of the list serve the reader alone; the test
 * throws their names together before it compares. Types and interfaces leave nothing behind at run
 * time, so they are neither listed nor noticed here. Importing the entry also runs it, along with
 * the preparation of the process that it begins with.
 */
import * as entry from '.';

/** Other apps are built on these names. One that comes or goes is a decision, and is made here too. */
const PUBLIC_NAMES = {
  providers: `DravelVideo DravelCall useCreateVideoClient CallKitConfig callManager
    registerOptionalLibraries`,
  client: `DravelVideoClient Call EncryptionManager videoLoggerSystem humanize
    CallingState ConnectionQuality DebounceType OwnCapability SfuModels TrackType VisibilityState
    hasAudio hasPausedTrack hasScreenShare hasVideo isInCall
    CallTypes defaultSortPreset paginatedLayoutSortPreset speakerLayoutSortPreset
    setDeviceInfo setOSInfo setSdkInfo setWebRTCInfo
    clampLoopbackRecordingDuration getLoopbackStreams waitForLoopbackStreams withLoopbackAudioEnabled
    DEFAULT_LOOPBACK_RECORDING_DURATION_MS LOOPBACK_STREAMS_WAIT_TIMEOUT_MS`,
  bindings: `DravelVideoProvider DravelCallProvider Restricted useCall useCalls useCallStateHooks useConnectedUser
    useDravelVideoClient useI18n useIsAudioConnecting useIsVideoConnecting useSpeakerLayoutSortPreset
    AppStateListener AudioInterruptionTracer AudioSessionDiagnosticsTracer DeviceStats
    useCallingExpWithCallingStateEffect`,
  theme: 'DravelTheme ThemeProvider ThemeContext useTheme mergeThemes defaultTheme colorPalette colors',
  filters: 'BackgroundFiltersProvider useBackgroundFilters',
  accessors: `usePermissionRequest usePermissionNotification usePushRegisterEffect useAndroidKeepCallAliveEffect
    useIsIosScreenshareBroadcastStarted useIsInPiPMode useAutoEnterPiPEffect useScreenShareButton
    useScreenShareAudioMixing useLoopbackRecording useTrackDimensions useScreenshot useModeration
    useAudioDeviceStatus`,
  utilities:
    'generateCallTitle generateParticipantTitle getInitialsOfName translations defaultEmojiReactions',
  testIds: 'ButtonTestIds ComponentTestIds IconTestIds ImageTestIds',
  inCall: 'CallContent RTCViewPipIOS NativePipContext shouldDisableIOSLocalVideoOnBackgroundRef',
  layouts: 'CallParticipantsGrid CallParticipantsSpotlight CallParticipantsList FloatingParticipantView',
  participant: `ParticipantLabel ParticipantReaction ParticipantVideoFallback ParticipantView
    ParticipantNetworkQualityIndicator VideoRenderer Avatar ScreenShareOverlay`,
  controls: `AcceptCallButton RejectCallButton HangUpCallButton ToggleAudioPreviewButton ToggleVideoPreviewButton
    ToggleAudioPublishingButton ToggleVideoPublishingButton ToggleCameraFaceButton ReactionsButton CallControls
    CallControlsButton LobbyControls IncomingCallControls OutgoingCallControls ScreenShareToggleButton`,
  ringing: 'RingingCallContent IncomingCall styles OutgoingCall',
  lobby: 'Lobby LobbyCameraPreview JoinCallButton LobbyFooter',
  livestream: `HostLivestream ViewerLivestream LivestreamLayout HostLivestreamControls HostStartStreamButton
    LivestreamAudioControlButton LivestreamMediaControls LivestreamVideoControlButton ViewerLeaveStreamButton
    ViewerLivestreamControls LivestreamScreenShareToggleButton DurationBadge FollowerCount LiveIndicator
    HostLivestreamTopView ViewerLivestreamTopView`,
};

test('the entry hands out its public names and nothing else', () => {
  // Any run of white space parts two names, so a list can go on over several lines: 'callManager',
  // a line break and 'registerOptionalLibraries' give two names. A space at the start or end of a
  // list would give an empty name, which would fail the test.
  const names = Object.values(PUBLIC_NAMES).flatMap((family) => family.split(/\s+/));
  // Both sides are sorted, so neither the order of the exports nor that of the list matters. The
  // arrays must agree in length and place by place, so a name listed twice fails just as a missing
  // one does.
  expect(Object.keys(entry).sort()).toEqual(names.sort());
});
