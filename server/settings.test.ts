/*
 * Pins down how environment variables become settings: the defaults, the splitting of lists, and
 * the refusal of bad or half-given values. `read` passes an object of its own, so variables of the
 * machine that runs the tests play no part.
 */
import { readSettings } from './settings';

const read = (env: object) => readSettings({ NODE_ENV: 'test', ...env });

test('without settings the server is for this machine alone, and its relay with it', () => {
  expect(read({})).toMatchObject({
    host: '127.0.0.1',
    relay: { host: '127.0.0.1' },
    trustedProxies: [],
  });
});

test('lists are read with commas or spaces between their entries', () => {
  const settings = read({
    VINTO_PUSH_HOSTS: 'Push.example, b.example',
    VINTO_TRUSTED_PROXY: '127.0.0.1 172.18.0.0/16',
    VINTO_TURN_SECRET: 'secret',
    VINTO_TURN_URLS: 'turn:a.example:3478,turns:a.example',
  });
  expect(settings).toMatchObject({
    push: { hosts: ['push.example', 'b.example'] },
    relay: { secret: 'secret', urls: ['turn:a.example:3478', 'turns:a.example'] },
    trustedProxies: ['127.0.0.1', '172.18.0.0/16'],
  });
});

// The third entry holds what a case needs to reach its own check. Without the secret, the bad TURN
// address would fail as half a pair, and that sentence names VINTO_TURN_URLS too.
test.each<[string, string, object?]>([
  ['PORT', 'eighty'],
  ['VINTO_RELAY_PORT', '70000'],
  ['VINTO_TLS_CERT', 'cert.pem'],
  ['VINTO_TURN_SECRET', 'secret'],
  ['VINTO_TURN_URLS', 'turn://a.example', { VINTO_TURN_SECRET: 'secret' }],
  ['VINTO_TRUSTED_PROXY', 'true'],
  ['VINTO_PUSH_HOSTS', 'https://push.example'],
  ['VINTO_PUSH_CONTACT', 'ann@example.org'],
])('%s=%s stops the start with a sentence that names it', (name, value, others) => {
  expect(() => read({ ...others, [name]: value })).toThrow(name);
});
