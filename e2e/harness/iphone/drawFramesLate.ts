/** In the page: an iPhone tells of a sought place in a video before its frame can be drawn. Until then it is black. */
export function drawFramesLate() {
  const triedAt = new WeakMap<object, number>();
  const { drawImage } = CanvasRenderingContext2D.prototype;
  CanvasRenderingContext2D.prototype.drawImage = function (source: CanvasImageSource, ...place: number[]) {
    if (source instanceof HTMLVideoElement) {
      const first = triedAt.get(source) ?? Date.now();
      triedAt.set(source, first);
      if (Date.now() - first < 250) {
        this.fillStyle = 'black';
        return this.fillRect(0, 0, this.canvas.width, this.canvas.height);
      }
    }
    Reflect.apply(drawImage, this, [source, ...place]);
  };
}
