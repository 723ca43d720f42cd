import { fakeTrack, type Kind } from './fakeTracks';

class FakeSender {
  track: MediaStreamTrack | null = null;
  encoding: RTCRtpEncodingParameters = {};

  async replaceTrack(track: MediaStreamTrack | null) {
    this.track = track;
  }

  getParameters = () => ({ encodings: [{ ...this.encoding }] });

  async setParameters({ encodings: [encoding = {}] }: RTCRtpSendParameters) {
    this.encoding = encoding;
  }
}

const certificateOf = (description: RTCSessionDescriptionInit) => description.sdp?.split('\r\n')[1];

/** A peer connection that is connected whenever an offer and its answer have passed. */
export class FakePeer extends EventTarget {
  private static made = 0;
  connectionState: RTCPeerConnectionState = 'new';
  signalingState: RTCSignalingState = 'stable';
  localDescription: RTCSessionDescriptionInit | null = null;
  remoteDescription: RTCSessionDescriptionInit | null = null;
  /** Offers and answers that have passed. */
  rounds = 0;
  hasFailed = false;
  /** The level at which the other side is heard. */
  heardLevel = 0;
  private readonly certificate = `a=fingerprint:sha-256 ${++FakePeer.made}`;
  private readonly transceivers: { sender: FakeSender; receiver: { track: MediaStreamTrack } }[] = [];

  /** With `path`, it is connected only once that has settled too. */
  constructor(
    public configuration: RTCConfiguration,
    private readonly path?: Promise<void>,
  ) {
    super();
  }

  getTransceivers = () => this.transceivers;
  createOffer = async () => ({ type: 'offer', sdp: this.sdp });
  createAnswer = async () => ({ type: 'answer', sdp: this.sdp });
  addIceCandidate = async () => {};
  getStats = async () =>
    new Map([['in', { type: 'inbound-rtp', kind: 'audio', audioLevel: this.heardLevel }]]);

  setConfiguration(configuration: RTCConfiguration) {
    this.configuration = configuration;
  }

  addTransceiver(kind: Kind) {
    const transceiver = { sender: new FakeSender(), receiver: { track: fakeTrack(kind) } };
    this.transceivers.push(transceiver);
    return transceiver;
  }

  async setLocalDescription(description: RTCSessionDescriptionInit) {
    this.localDescription = description;
    if (description.type === 'pranswer') return;
    if (description.type === 'offer') this.signalingState = 'have-local-offer';
    else this.finishRound();
  }

  /** As in Firefox, always of the same other connection. */
  async setRemoteDescription(description: RTCSessionDescriptionInit) {
    if (this.remoteDescription && certificateOf(this.remoteDescription) !== certificateOf(description))
      throw new Error('The other side has another certificate.');
    this.remoteDescription = description;
    if (description.type === 'answer') return this.finishRound();
    this.signalingState = 'have-remote-offer';
    const kinds = description.sdp?.split('\r\n')[0]?.split(' ') as Kind[];
    for (const kind of kinds.slice(this.transceivers.length)) this.addTransceiver(kind);
  }

  /** As after a change of address. */
  disconnect() {
    this.become('disconnected');
  }

  /** As when there has been no path for half a minute. One that looks for none, as no answer has passed, cannot fail. */
  fail() {
    if (this.rounds === 0) return;
    this.hasFailed = true;
    this.become('failed');
  }

  /** As when the line is back within seconds, and nothing has been negotiated. */
  heal() {
    this.become('connected');
  }

  close() {
    this.connectionState = 'closed';
    for (const { receiver } of this.transceivers) receiver.track.stop();
  }

  private get sdp() {
    return `${this.transceivers.map(({ receiver }) => receiver.track.kind).join(' ')}\r\n${this.certificate}`;
  }

  private finishRound() {
    this.signalingState = 'stable';
    this.rounds += 1;
    if (this.path) void this.path.then(() => this.become('connected'));
    else this.become('connected');
  }

  private become(state: RTCPeerConnectionState) {
    if (this.connectionState === 'closed' || this.connectionState === state) return;
    this.connectionState = state;
    this.dispatchEvent(new Event('connectionstatechange'));
  }
}
