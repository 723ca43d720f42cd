// Runs a command in an empty network of its own, in which it may make further ones. Where that is not allowed, it just runs.
import path from 'node:path';
import { fail, run } from './run.mjs';

const command = process.argv.slice(2).join(' ');
// Tools for networks stand where only an administrator's path leads.
process.env.PATH += `${path.delimiter}/usr/sbin`;
// With loopback alone a browser counts itself offline, so the network also gets a cable that leads nowhere.
const PREPARE = `ip link set lo up; ip link add near type veth peer name far
  for end in near far; do ip link set $end addrgenmode none || true; ip link set $end up; done
  ip address add 192.0.2.1/24 dev near`;
const inside = (work) => `unshare --map-root-user --net sh -ec '${PREPARE}; ${work}'`;

const trial = 'nft add table inet trial; nsenter --version';
const isAllowed = await run(inside(trial)).then(
  () => true,
  () => false,
);
if (!isAllowed)
  console.log('– No network can be made here (Linux, iproute2, nftables), so calls stay on loopback.');

await (isAllowed
  ? run(inside(command), { live: true, env: { VINTO_OWN_NETWORK: '1' } })
  : run(command, { live: true })
).catch(fail);
