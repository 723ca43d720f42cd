// These run in the page, and so stand each by itself.

/** Two plain connections in one page, through the relay that is given. Gives the time until both show a picture. */
export async function connectBarePeers(iceServers: RTCIceServer[]) {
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
    pictures.push(new Promise((shown) => video.requestVideoFrameCallback(shown)));
    own.ontrack = ({ streams }) => Object.assign(video, { srcObject: streams[0] });
    own.onicecandidate = ({ candidate }) => candidate && far.addIceCandidate(candidate);
    own.addTrack(media.getAudioTracks()[0]!, media);
    own.addTrack(media.getVideoTracks()[0]!, media);
  }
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

export const lastIceServers = () => window.callWatch.peers.at(-1)!.getConfiguration().iceServers ?? [];

/** The time of the page's first sign of a lost network: the browser says so, a socket closes or the picture's line breaks. */
export function timeOfNoticing() {
  return new Promise<number>((resolve) => {
    const noticed = () => resolve(Date.now());
    window.addEventListener('offline', noticed);
    for (const peer of window.callWatch.peers) peer.addEventListener('connectionstatechange', noticed);
    const Socket = WebSocket;
    window.WebSocket = class extends Socket {
      constructor(address: string | URL) {
        super(address);
        noticed();
      }
    };
  });
}
