/**
 * In the page, before the app: an iPhone plays a sound only once its element was loaded or played within a press. The
 * voices of a call are free, since the page holds the microphone.
 */
export function wantPressForEachSound() {
  const unlocked = new WeakSet<HTMLMediaElement>();
  let isPressed = false;
  for (const press of ['click', 'keydown', 'touchend']) {
    const notePress = () => {
      isPressed = true;
      setTimeout(() => {
        isPressed = false;
      });
    };
    window.addEventListener(press, notePress, true);
  }
  const { load, play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.load = function () {
    if (isPressed) unlocked.add(this);
    load.call(this);
  };
  HTMLMediaElement.prototype.play = async function () {
    if (isPressed) unlocked.add(this);
    if (!unlocked.has(this) && !this.muted && !this.srcObject)
      throw new DOMException('Not pressed', 'NotAllowedError');
    return play.call(this);
  };
}
