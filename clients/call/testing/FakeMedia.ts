import type { CallMedia } from '../media';
import { FakePeer } from './FakePeer';
import { fakeStream, fakeTrack, type Kind } from './fakeTracks';

export type FakeDevice = 'microphone' | 'camera' | 'screen';

/** Made-up devices and connections, which remember what was asked of them. */
export class FakeMedia implements CallMedia {
  losesFailedLinks = false;
  readonly peers: FakePeer[] = [];
  /** Every track that a device has given. */
  readonly captured: { device: FakeDevice; track: MediaStreamTrack }[] = [];
  /** The streams that were made of received tracks, and not released. */
  readonly received = new Set<MediaStream>();
  /** A device named here does not open, with this sentence. */
  readonly refusals: Partial<Record<FakeDevice, string>> = {};
  private readonly questions: Partial<Record<FakeDevice | 'path', Promise<void>>> = {};

  /** The devices that are open now. */
  get running(): FakeDevice[] {
    const live = this.captured.filter(({ track }) => track.readyState === 'live');
    return [...new Set(live.map(({ device }) => device))].sort();
  }

  get openPeers(): FakePeer[] {
    return this.peers.filter(({ connectionState }) => connectionState !== 'closed');
  }

  /** The device opens only once the result is called, as behind a question for permission. Links wait for "path". */
  delay(device: FakeDevice | 'path'): () => void {
    let allow = () => {};
    this.questions[device] = new Promise((resolve) => {
      allow = resolve;
    });
    return allow;
  }

  createPeerConnection(configuration: RTCConfiguration): RTCPeerConnection {
    const peer = new FakePeer(configuration, this.questions.path);
    this.peers.push(peer);
    return peer as unknown as RTCPeerConnection;
  }

  createStream(tracks: MediaStreamTrack[]): MediaStream {
    const stream = fakeStream(tracks);
    this.received.add(stream);
    return stream;
  }

  releaseStream(stream: MediaStream): void {
    this.received.delete(stream);
  }

  getUserMedia({ video }: MediaStreamConstraints): Promise<MediaStream> {
    return video ? this.open('camera', ['video']) : this.open('microphone', ['audio']);
  }

  getDisplayMedia({ audio }: DisplayMediaStreamOptions): Promise<MediaStream> {
    return this.open('screen', audio ? ['video', 'audio'] : ['video']);
  }

  private async open(device: FakeDevice, kinds: Kind[]): Promise<MediaStream> {
    await this.questions[device];
    const refusal = this.refusals[device];
    if (refusal) throw new Error(refusal);
    const tracks = kinds.map(fakeTrack);
    this.captured.push(...tracks.map((track) => ({ device, track })));
    return fakeStream(tracks);
  }
}
