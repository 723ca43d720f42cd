import { SizeProbes, useVideoSize } from '../../../platform';
import { useParticipants } from '../bindings/callStateHooks';

/** Finds out the sizes of the pictures while the layouts still wait for the list to rest. */
export function PictureSizes() {
  return (
    <>
      {useParticipants().map(({ sessionId, videoStream }) => (
        <PictureSize key={sessionId} stream={videoStream} />
      ))}
      <SizeProbes />
    </>
  );
}

function PictureSize({ stream }: { stream?: MediaStream }) {
  useVideoSize(stream);
  return null;
}
