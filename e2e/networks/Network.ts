import { type ChildProcess, execSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import path from 'node:path';
import { type Browser, chromium } from 'playwright';
import { findChromium, LEAN_CHROMIUM } from '../../testing/chromium.mjs';
import { BadWire, type Faults } from './BadWire';

/** Set by `scripts/inOwnNetwork.mjs`. Without it the addresses and rules below would be the machine's own. */
export const HAS_OWN_NETWORK = process.env.VINTO_OWN_NETWORK === '1';

/** Reserved for documentation. */
export const SERVER_IP = '203.0.113.1';

function shell(command: string) {
  if (!HAS_OWN_NETWORK) throw new Error('Run this through scripts/inOwnNetwork.mjs.');
  execSync(command, { stdio: ['ignore', 'ignore', 'inherit'] });
}

let made = 0;

/** A phone's network. It reaches the server's, which is this process's, and nothing else. */
export class Network {
  private readonly number = ++made;
  private readonly cable = `phone${this.number}`;
  private host = 1;
  private browser?: Browser;

  private constructor(
    private readonly keeper: ChildProcess,
    private readonly wire?: BadWire,
  ) {}

  /** With a wire that can be spoilt, which is slower than a good one. */
  static makeWithBadWire = () => Network.make(new BadWire());

  static async make(wire?: BadWire) {
    shell(`ip address replace ${SERVER_IP} dev lo && echo 0 > /proc/sys/net/ipv4/ip_forward`);
    // The network lasts until this process's input closes.
    const keeper = spawn('unshare', ['--net', 'sh', '-c', 'echo made; exec cat']);
    await once(keeper.stdout, 'data');
    const network = new Network(keeper, wire);
    await network.plugIn();
    return network;
  }

  /** Gives a person's `abroad`. */
  async openBrowser(serverPort: number, browserArguments: string[] = []) {
    const origin = `http://${SERVER_IP}:${serverPort}`;
    this.browser = await chromium.launch({
      executablePath: path.join(__dirname, 'chromiumInside.sh'),
      env: { ...process.env, CHROMIUM: findChromium(), NETWORK_OF: `${this.keeper.pid}` },
      args: [
        `--unsafely-treat-insecure-origin-as-secure=${origin}`,
        '--no-proxy-server',
        LEAN_CHROMIUM,
        '--use-fake-device-for-media-stream',
        ...browserArguments,
      ],
    });
    return { browser: this.browser, origin };
  }

  dropUdp() {
    const rule = `iifname "${this.cable}" meta l4proto udp drop`;
    shell(`nft 'table inet ${this.cable} { chain in { type filter hook input priority 0; ${rule}; }; }'`);
  }

  /** As in a tunnel: nothing passes, and nobody is told. */
  cut() {
    const pass = (hook: string, device: string) =>
      `chain ${hook} { type filter hook ${hook} priority 0; ${device} "${this.cable}" drop; }`;
    shell(`nft 'table inet ${this.cable}cut { ${pass('input', 'iifname')}; ${pass('output', 'oifname')}; }'`);
  }

  mend() {
    shell(`nft delete table inet ${this.cable}cut`);
  }

  /** As when a phone leaves the house: whatever used the old address is dead, without a word. */
  changeAddress() {
    const subnet = `10.0.${this.number}`;
    this.inside(
      `ip address flush dev eth0; ip address add ${subnet}.${++this.host}/24 dev eth0; ip route add default via ${subnet}.1`,
    );
  }

  spoil(faults: Faults) {
    this.wire?.spoil(faults);
  }

  async close() {
    await this.browser?.close();
    this.wire?.unplug();
    this.keeper.stdin?.end();
  }

  private async plugIn() {
    const far = `${this.cable}far`;
    if (this.wire) await this.wire.plugIn(this.cable, far);
    else shell(`ip link add ${this.cable} type veth peer name ${far}`);
    shell(`ip link set ${far} netns ${this.keeper.pid} name eth0`);
    shell(`ip address add 10.0.${this.number}.1/24 dev ${this.cable} && ip link set ${this.cable} up`);
    // A late address of its own making would look to the browser like a change of network.
    this.inside('ip link set lo up; ip link set eth0 addrgenmode none || true; ip link set eth0 up');
    this.changeAddress();
  }

  private inside(commands: string) {
    shell(`nsenter --target ${this.keeper.pid} --net sh -ec '${commands}'`);
  }
}
