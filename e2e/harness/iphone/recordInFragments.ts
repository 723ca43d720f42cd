/** In the page: an iPhone's recorder writes MP4 in fragments, which its own decoder refuses. */
export function recordInFragments() {
  const Recorder = window.MediaRecorder;
  window.MediaRecorder = class extends Recorder {
    constructor(stream: MediaStream) {
      super(stream, { mimeType: 'audio/mp4' });
    }
  };
  const { decodeAudioData } = BaseAudioContext.prototype;
  BaseAudioContext.prototype.decodeAudioData = async function (file) {
    // The box that every fragment begins with.
    if (new TextDecoder('latin1').decode(file).includes('moof'))
      throw new DOMException('Decoding failed', 'EncodingError');
    return decodeAudioData.call(this, file);
  };
}
