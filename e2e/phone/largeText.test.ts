import { randomUUID } from 'node:crypto';
import type { MessageContent } from '../../clients/protocol';
import { OPEN_POLL } from '../../server/testing/family';
import { familyChat } from '../harness/familyChat';
import { ACTIVE } from './harness/Gestures';
import { signIn, startServer } from './harness/journey';

test('on a phone with the largest texts no name is squeezed, and no word runs out of its frame', async () => {
  const server = await startServer();
  const { ann, ben, cid } = await familyChat(server);
  const send = (content: MessageContent) =>
    server.call(ben, 'sendMessage', { cid, id: randomUUID(), content });
  const asset_url = await server.upload(ben, new Uint8Array(100));
  const custom = { duration: 12, mime_type: 'audio/aac', waveform_data: [0.2, 0.8] };
  await server.call(ben, 'createPoll', { cid, id: 'trip', poll: OPEN_POLL });
  await send({ poll_id: 'trip' });
  await send({ attachments: [{ asset_url, custom, type: 'voiceRecording' }] });

  const phone = await signIn(server, ann, { textScale: 2.5 });
  const isUnder = async (lower: string | RegExp, upper: string) => {
    const { y, height } = (await phone.sees(upper)).rect;
    expect((await phone.sees(lower)).rect.y).toBeGreaterThanOrEqual(y + height);
  };
  await isUnder(/^\d+:\d\d/, 'Family');
  await phone.press('People');
  await isUnder('Remove', 'In Vinto');
  await phone.press('Back');

  await phone.openChat('Family');
  const [bars] = (await phone.sees('wave-progress-bar')).children;
  const speed = await phone.sees('x1.0');
  expect(bars!.rect.x + bars!.rect.width).toBeLessThan(speed.parent!.rect.x);
  expect(speed.rect.height).toBeLessThan(speed.parent!.rect.height);

  const label = await phone.sees('Suggest an option');
  expect(label.rect.height).toBeLessThan(label.parent!.rect.height);
  // A label that is cut fills its button.
  expect(label.rect.width).toBeLessThan(label.parent!.rect.width - 2 * label.parent!.props.paddingHorizontal);

  phone.device.sound.permission = 'granted';
  const { target } = await phone.reach('Record a voice message');
  phone.app.gestures.begin('Pan', target, { translationX: 0, translationY: 0 })!(ACTIVE);
  await isUnder('Slide to Cancel', '00:01');
});
