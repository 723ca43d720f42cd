// These run in the page, and so stand each by itself.

/** Two plain connections in one page, through the relay that is given. Gives the time until both show a picture. */
export async function connectBarePeers(iceServers: RTCIceServer[]) {
  // The clock starts before the devices are asked for, so their opening counts too.
  const started = performance.now();
  const media = await navigator.mediaDevices.getUserMedia({
    audio: true,
    video: { width: 1280, height: 720 },
  });
  const [one, other] = [new RTCPeerConnection({ iceServers }), new RTCPeerConnection({ iceServers })];
  const pictures = [];
  for (const [own, far] of [
    [one, other],
    [other, one],
  ] as const) {
    const video = Object.assign(document.createElement('video'), { autoplay: true, muted: true, width: 390 });
    document.body.prepend(video);
    // Asked for before there is any stream, so that the first frame can't slip by.
    pictures.push(new Promise((shown) => video.requestVideoFrameCallback(shown)));
    own.ontrack = ({ streams }) => Object.assign(video, { srcObject: streams[0] });
    // The gathering ends with a null candidate, which isn't passed on.
    own.onicecandidate = ({ candidate }) => candidate && far.addIceCandidate(candidate);
    own.addTrack(media.getAudioTracks()[0]!, media);
    own.addTrack(media.getVideoTracks()[0]!, media);
  }
  // The first turn hands over the offer. In the second the other end already holds that offer, so
  // the same call without an argument makes the answer.
  for (const [own, far] of [
    [one, other],
    [other, one],
  ] as const) {
    await own.setLocalDescription();
    await far.setRemoteDescription(own.localDescription!);
  }
  await Promise.all(pictures);
  return performance.now() - started;
}

/**
 * Needs at least one peer in the page's list, and throws without one.
 */
export const lastIceServers = () => window.callWatch.peers.at(-1)!.getConfiguration().iceServers ?? [];

/** The time of the page's first sign of a lost network: the browser says so, a socket closes or the picture's line breaks. */
export function timeOfNoticing() {
  return new Promise<number>((resolve) => {
    // Only the first call settles the promise, later ones do nothing. Date.now() is used because
    // timeChange compares the result with a time taken outside the page.
    const noticed = () => resolve(Date.now());
    window.addEventListener('offline', noticed);
    // Each change of state counts, not just a failure, so the peers should be connected and at
    // rest when this begins. Peers made later aren't heard.
    for (const peer of window.callWatch.peers) peer.addEventListener('connectionstatechange', noticed);
    const Socket = WebSocket;
    // Sockets that are already open aren't watched: what counts is that the page makes a new one.
    window.WebSocket = class extends Socket {
      constructor(address: string | URL) {
        super(address);
        noticed();
      }
    };
  });
}

declare global {
  interface Window {
    /**
     * `connect` starts a call from this end. `firstPicture` is replaced with each new connection,
     * so it has to be read after that has begun.
     */
    bare: { connect(): void; firstPicture: Promise<number> };
  }
}

/**
 * A message carries one of the two, and `take` looks for the description first.
 */
type Signals = { description?: RTCSessionDescriptionInit; candidate?: RTCIceCandidateInit };

/** One end of plain connections to another page, each in the place of the one before. They are signalled over `address`. */
export async function prepareBareEnd([address, iceServers]: [string, RTCIceServer[]]) {
  const socket = new WebSocket(address);
  // Sending on a socket that isn't open yet would throw.
  await new Promise((resolve) => socket.addEventListener('open', resolve));
  const send = (signal: object) => socket.send(JSON.stringify(signal));
  const media = await navigator.mediaDevices.getUserMedia({
    audio: true,
    video: { width: 1280, height: 720 },
  });
  // Replaced at each call, while the camera and the microphone are opened once and serve them all.
  let peer: RTCPeerConnection;
  const begin = () => {
    peer?.close();
    peer = new RTCPeerConnection({ iceServers });
    const [video, sound] = [document.createElement('video'), document.createElement('audio')];
    document.body.replaceChildren(Object.assign(video, { autoplay: true, muted: true, width: 390 }), sound);
    window.bare.firstPicture = new Promise((shown) => {
      // The clock time, since barePair compares it with the other page's and with its own start.
      video.requestVideoFrameCallback(() => shown(Date.now()));
    });
    peer.ontrack = ({ track }) => {
      const element = track.kind === 'video' ? video : sound;
      Object.assign(element, { autoplay: true, srcObject: new MediaStream([track]) });
    };
    peer.onicecandidate = ({ candidate }) => candidate && send({ candidate });
    for (const track of [...media.getAudioTracks(), ...media.getVideoTracks()]) peer.addTrack(track, media);
  };
  const describe = async () => {
    await peer.setLocalDescription();
    send({ description: peer.localDescription });
  };
  window.bare = {
    firstPicture: Promise.resolve(0),
    connect() {
      begin();
      void describe();
    },
  };
  // Messages are taken in the order they came, each after the one before is done with.
  let taken = Promise.resolve();
  const take = async ({ description, candidate }: Signals) => {
    if (!description) return peer.addIceCandidate(candidate);
    const isOffer = description.type === 'offer';
    // An offer needs a fresh connection here. An answer belongs to the one that `connect` has
    // begun.
    if (isOffer) begin();
    await peer.setRemoteDescription(description);
    if (isOffer) await describe();
  };
  socket.onmessage = ({ data }) => {
    // A message that fails is dropped, or the chain would stay rejected and skip all that follow.
    taken = taken.then(() => take(JSON.parse(data))).catch(() => {});
  };
}
