/** In the page, before the app: an iPhone's sockets die in its sleep without a sign. Out of sight it sleeps for a minute. */
export function loseSocketsInSleep() {
  const { now } = Date;
  let slept = 0;
  Date.now = () => now() + slept;
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) slept += 60_000;
  });
  window.WebSocket = class extends WebSocket {
    private isDead = false;

    constructor(address: string | URL) {
      super(address);
      document.addEventListener('visibilitychange', () => {
        this.isDead ||= document.hidden;
      });
      const keep = (event: Event) => this.isDead && event.stopImmediatePropagation();
      for (const type of ['message', 'close', 'error']) this.addEventListener(type, keep);
    }

    override send(data: string) {
      if (!this.isDead) super.send(data);
    }
  };
}
