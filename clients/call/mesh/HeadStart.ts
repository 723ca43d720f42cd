import type { IceServerRecord } from '../../protocol';
import { videoLoggerSystem } from '../logger';
import type { CallMedia } from '../media';

export const configurationOf = (iceServers: IceServerRecord[]): RTCConfiguration => ({
  iceServers,
  bundlePolicy: 'max-bundle',
  // Finding the way to a relay takes several round trips, which pass while the call rings or the offer is on its way.
  iceCandidatePoolSize: 1,
});

/** The connection to the first other phone, made while the call still rings. It opens no device and sends nobody anything. */
export class HeadStart {
  private peer?: RTCPeerConnection;
  private attempt?: object;

  /** Once for each ring. */
  async begin(media: () => CallMedia, fetchIceServers: () => Promise<IceServerRecord[]>): Promise<void> {
    if (this.attempt) return;
    const attempt = {};
    this.attempt = attempt;
    try {
      const iceServers = await fetchIceServers();
      if (this.attempt === attempt) this.peer = media().createPeerConnection(configurationOf(iceServers));
    } catch (error) {
      videoLoggerSystem.getLogger('HeadStart').debug('The call connects without a head start', error);
    }
  }

  /** One that is not there yet comes too late. */
  take(): RTCPeerConnection | undefined {
    const { peer } = this;
    this.peer = undefined;
    this.attempt = {};
    return peer;
  }

  drop(): void {
    this.take()?.close();
    this.attempt = undefined;
  }
}
