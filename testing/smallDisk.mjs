import { spawnSync } from 'node:child_process';
import { tmpdir } from 'node:os';

const TRIAL = ['--mount', '--map-root-user', 'mount', '-t', 'tmpfs', 'tmpfs', tmpdir()];

export const canMakeDisk = () => spawnSync('unshare', TRIAL).status === 0;
