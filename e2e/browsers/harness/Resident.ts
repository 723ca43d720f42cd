import type { TestServer } from '../../../server/testing';
import type { LastingDriver } from './Driver';
import { Visitor } from './Visitor';

/** Someone whose browser keeps its data. */
export class Resident extends Visitor {
  private opening?: Promise<LastingDriver>;

  constructor(
    public override driver: LastingDriver,
    server: TestServer,
    private readonly open: () => Promise<LastingDriver>,
  ) {
    super(driver, server);
  }

  /** Closes the browser, or has the system kill it. */
  async leave(end: 'close' | 'kill') {
    await this.checkFaults();
    await this.driver[end]();
  }

  /** Opens the app in a new browser. */
  async comeBack() {
    this.opening = this.open();
    this.driver = await this.opening;
    await this.load();
  }

  /** For good, also from a browser that is just being opened. */
  async moveOut() {
    await this.opening?.catch(() => {});
    await this.driver.kill();
  }
}
