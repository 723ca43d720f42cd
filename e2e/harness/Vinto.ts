import { type Browser, chromium } from 'playwright';
import { HOSTS_FOLDER } from '../../scripts/buildHosts.mjs';
import { WEB_FOLDER } from '../../scripts/buildWeb.mjs';
import {
  startTestServer,
  type TestPerson,
  type TestServer,
  type TestServerOptions,
} from '../../server/testing';
import { findChromium, LEAN_CHROMIUM } from '../../testing/chromium.mjs';
import { setup as build } from './buildOnce';
import { Person, type PersonOptions, UNTRUSTED_HOST } from './Person';

/** `account` is the same person in a session of its own, to act through `server.call` without the screen. */
export type Member = Person & { account: TestPerson };

/** The built app on a real server with an empty data folder, and the people who use it. */
export class Vinto {
  server!: TestServer;
  private browser!: Browser;
  private opened: Person[] = [];

  /** Serves the last build. */
  async start(options?: TestServerOptions, browserArguments: string[] = [], executablePath = findChromium()) {
    this.server = await startTestServer({ webFolder: WEB_FOLDER, hostsFolder: HOSTS_FOLDER, ...options });
    this.browser = await chromium.launch({
      executablePath,
      args: [
        `--host-resolver-rules=MAP ${UNTRUSTED_HOST} 127.0.0.1`,
        '--no-proxy-server',
        LEAN_CHROMIUM,
        '--use-fake-device-for-media-stream',
        '--allow-loopback-in-peer-connection',
        ...browserArguments,
      ],
    });
  }

  /** Everyone whose browser is open. */
  get people() {
    return this.opened.filter(({ page }) => !page.isClosed());
  }

  /** Someone on the welcome screen. */
  async person(name: string, options?: PersonOptions): Promise<Person> {
    const person = await Person.open(this.browser, this.server.port, name, options);
    this.opened.push(person);
    return person;
  }

  /** An admitted, signed-in family on its home pages. The first is the admin. */
  async family<const Names extends readonly [string, ...string[]]>(names: Names, options?: PersonOptions) {
    const [adminName, ...others] = names;
    const accounts = [await this.server.admin(adminName)];
    for (const name of others) accounts.push(await this.server.admit(name));
    const members = await Promise.all(accounts.map((account) => this.signIn(account, options)));
    return members as { [Index in keyof Names]: Member };
  }

  /** Opens a further profile for someone the server knows, such as `await server.admit('Ben')`. */
  async signIn(account: TestPerson, options?: PersonOptions): Promise<Member> {
    const { server } = this;
    const [admin, person] = await Promise.all([server.admin(), this.person(account.name, options)]);
    if (account.id === admin.id) {
      await person.signInAsAdmin(server.setupKey);
    } else {
      const { code } = await server.api('code', admin.session, { id: account.id });
      await person.signInWithCode(code);
    }
    await person.isHome();
    return Object.assign(person, { account });
  }

  /** Opens the screen `e2e/hosts/<name>.tsx` for a member, in the place of the app. */
  async host(account: TestPerson, name: string, params = {}, options?: PersonOptions): Promise<Member> {
    const address = `/hosts/index.html#${new URLSearchParams({ ...params, host: name, session: account.session })}`;
    return Object.assign(await this.person(account.name, { ...options, address }), { account });
  }

  /** Fails with the errors that any page has had since the last check. */
  checkPageErrors() {
    const errors = this.opened.flatMap(({ name, errors }) =>
      errors.splice(0).map((text) => `${name}: ${text}`),
    );
    if (errors.length > 0) throw new Error(`Errors on the page:\n${errors.join('\n')}`);
  }

  async close() {
    await Promise.all(this.opened.splice(0).map((person) => person.close()));
    await this.browser?.close();
    await this.server?.close();
  }
}

/** For a script that looks at the app: builds it if needed, runs `look`, and stops everything again. */
export async function withVinto(look: (vinto: Vinto) => Promise<void>, options?: TestServerOptions) {
  await build();
  const vinto = new Vinto();
  try {
    await vinto.start(options);
    // A page's error usually explains why a step failed, so it is the one to report.
    await look(vinto).finally(() => vinto.checkPageErrors());
  } finally {
    await vinto.close();
  }
}
