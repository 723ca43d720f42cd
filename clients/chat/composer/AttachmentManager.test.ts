import { noNetworkError, RequestError } from '../../shared';
import { makeLocalAttachment, picture } from '../testing';
import { toLocalAttachment } from '../uploads/localAttachment';
import { MessageComposer } from './MessageComposer';
import { openComposer, type } from './testing/writing';

const video = () =>
  makeLocalAttachment('pending', {
    uri: 'file:///a.mp4',
    type: 'video/mp4',
    thumb_url: picture(),
    width: 720,
    height: 1280,
  });

async function openUploads({ pendingUploadsEnabled = false } = {}) {
  const setup = await openComposer();
  setup.client.config.setConfig('messageComposer', { attachments: { pendingUploadsEnabled } });
  const manager = setup.composer.attachmentManager;
  const states = () => manager.attachments.map(({ localMetadata }) => localMetadata.uploadState);
  const running = () => setup.client.uploadManager.state.getLatestValue().uploads;
  return { ...setup, manager, states, running };
}

test('an upload shows its progress and holds back the send until it has ended', async () => {
  const { composer, manager, service, running } = await openUploads();
  const release = service.hold('upload');
  const photo = makeLocalAttachment();
  const done = manager.uploadFile(photo);
  await expect.poll(() => service.uploads).toHaveLength(1);
  service.uploads[0]!.progress(40.5);
  expect(running()).toEqual({ [photo.localMetadata.id]: { uploadProgress: 40 } });
  await expect(composer.send()).rejects.toThrow('Wait until all attachments have uploaded');
  release();
  await done;
  expect(running()).toEqual({});
  await composer.send();
  const [sent] = service.callsOf('sendMessage')[0]!.content.attachments!;
  expect(sent).toMatchObject({ type: 'image', original_width: 1200, original_height: 900 });
  expect(sent).not.toHaveProperty('localMetadata');
});

test('what else a picker told of a file is not kept with its attachment', () => {
  const picked = { ...makeLocalAttachment().localMetadata.file, exif: { GPSLatitude: 52.5 } };
  expect(JSON.stringify(toLocalAttachment(picked))).not.toContain('GPS');
});

test('a picture that neither the phone nor the service can read is sent as a file', async () => {
  const { composer, manager, service } = await openUploads();
  await manager.uploadFile(makeLocalAttachment('pending', { height: undefined, width: undefined }));
  await composer.send();
  const [sent] = service.callsOf('sendMessage')[0]!.content.attachments!;
  expect(sent).toMatchObject({ type: 'file', asset_url: expect.any(String) });
  expect(sent).not.toHaveProperty('image_url');
});

test('giving up the edit of a message that is still uploading leaves its upload running', async () => {
  const { channel, client, composer, manager, running, service } = await openUploads({
    pendingUploadsEnabled: true,
  });
  const release = service.hold('upload');
  void manager.uploadFile(makeLocalAttachment());
  const sent = composer.send();
  const sending = channel.messagePaginator.state.getLatestValue().items!.at(-1)!;
  new MessageComposer({ client, composition: sending, compositionContext: sending }).setEditAside();
  expect(Object.keys(running())).toHaveLength(1);
  release();
  await sent;
});

test('a message that one of its files has failed takes the others along when it is removed', async () => {
  const { channel, client, composer, manager, running, service } = await openUploads({
    pendingUploadsEnabled: true,
  });
  vi.spyOn(client.api, 'upload').mockRejectedValueOnce(new RequestError('Refused.', 403));
  onTestFinished(service.hold('upload'));
  manager.upsertAttachments([makeLocalAttachment(), makeLocalAttachment()]);
  await expect(composer.send()).rejects.toThrow('Refused.');
  expect(Object.keys(running())).toHaveLength(1);
  channel.messagePaginator.removeItem(channel.messagePaginator.items!.at(-1)!);
  expect(running()).toEqual({});
});

test('three files travel at a time; removing one, running or waiting, cancels it quietly', async () => {
  const { manager, service, client, states, running } = await openUploads();
  const release = service.hold('upload');
  const photos = Array.from({ length: 11 }, () => makeLocalAttachment());
  const done = Promise.all(photos.slice(0, 10).map((photo) => manager.uploadFile(photo)));
  await expect.poll(() => service.uploads).toHaveLength(3);
  await manager.uploadFile(photos[10]!);
  expect(manager).toMatchObject({
    availableUploadSlots: 0,
    isUploadEnabled: false,
    uploadsInProgressCount: 10,
  });

  manager.removeAttachments([photos[0]!, photos[5]!].map(({ localMetadata }) => localMetadata.id));
  expect(service.uploads[0]?.signal?.aborted).toBe(true);
  expect(Object.keys(running())).toHaveLength(8);
  await expect.poll(() => service.uploads).toHaveLength(4);
  release();
  await done;
  expect(states()).toEqual(Array(8).fill('finished'));
  expect(service.uploads).toHaveLength(9);
  expect(client.notifications.notifications).toMatchObject([{ message: 'Maximum number of files reached' }]);
});

test('a file above the limit is blocked and never sent', async () => {
  const { composer, manager, service, client, states } = await openUploads();
  await manager.uploadFile(makeLocalAttachment('pending', { size: 200_000_000 }));
  expect(states()).toEqual(['blocked']);
  expect(client.notifications.notifications).toMatchObject([{ metadata: { reason: 'size_limit' } }]);
  expect(composer.hasSendableData).toBe(false);
  type(composer, 'Too large');
  await composer.send();
  expect(service.uploads).toEqual([]);
  expect([composer.textComposer.text, states()]).toEqual(['', ['blocked']]);
});

test('a video that lost the connection goes up by itself when it is back, with still and size', async () => {
  const { composer, manager, service, client, states, running } = await openUploads();
  service.cut();
  const done = manager.uploadFile(video());
  await expect.poll(() => composer.hasSendableData).toBe(true);
  expect([states(), Object.keys(running())]).toMatchObject([['uploading'], { length: 1 }]);
  service.restore();
  await done;
  expect(states()).toEqual(['finished']);
  expect(service.uploads.slice(-2).map(({ file }) => file.type)).toEqual(['image/jpeg', 'video/mp4']);
  expect(manager.attachments[0]).toMatchObject({ asset_url: 'file:///a.mp4', original_height: 1280 });
  expect(client.notifications.notifications).toEqual([]);
});

test('on a line that is known to be dead a photo holds back no message, and behind another tab or picker it does', async () => {
  const { client, composer, manager, service } = await openUploads();
  onTestFinished(service.hold('upload'));
  void manager.uploadFile(makeLocalAttachment());
  await client.closeConnection();
  expect(composer.hasSendableData).toBe(false);
  service.cut();
  client.openConnection().catch(() => {});
  expect(composer.hasSendableData).toBe(false);
  await expect.poll(() => composer.hasSendableData).toBe(true);

  composer.clear();
  void manager.uploadFile(makeLocalAttachment());
  expect(composer.hasSendableData).toBe(true);
});

test('a photo that waits for the connection goes once with the message that is sent meanwhile', async () => {
  const { composer, manager, service, client, running } = await openUploads();
  service.cut();
  void manager.uploadFile(makeLocalAttachment());
  await expect.poll(() => composer.hasSendableData).toBe(true);
  const sending = composer.send();
  const tries = service.uploads.length;
  service.restore();
  await sending;
  expect(service.uploads).toHaveLength(tries + 1);
  expect(service.callsOf('sendMessage')).toMatchObject([{ content: { attachments: [{ type: 'image' }] } }]);
  expect([running(), client.notifications.notifications]).toEqual([{}, []]);
});

test('on a dead line the first upload that notices lets the message go, with all that still try', async () => {
  const { client, composer, manager } = await openUploads();
  vi.spyOn(client.api, 'upload')
    .mockReturnValue(new Promise(() => {}))
    .mockRejectedValueOnce(noNetworkError());
  for (let photo = 0; photo < 5; photo++) void manager.uploadFile(makeLocalAttachment());
  expect(composer.hasSendableData).toBe(false);
  await expect.poll(() => composer.hasSendableData).toBe(true);
});

test('an upload that never gets through on a sound connection has failed, and says so once', async () => {
  const { manager, client, states } = await openUploads();
  const upload = vi.spyOn(client.api, 'upload').mockRejectedValue(noNetworkError());
  await manager.uploadFile(makeLocalAttachment());
  expect(states()).toEqual(['failed']);
  expect(client.notifications.notifications).toMatchObject([{ type: 'api:attachment:upload:failed' }]);
  upload.mockRestore();
  await manager.uploadFile(manager.attachments[0]!);
  expect(states()).toEqual(['finished']);
});

test('taking out a photo that waits for the connection ends its upload at once', async () => {
  const { composer, manager, running, service } = await openUploads();
  service.cut();
  const photo = makeLocalAttachment();
  const done = manager.uploadFile(photo);
  await expect.poll(() => composer.hasSendableData).toBe(true);
  manager.removeAttachments([photo.localMetadata.id]);
  await done;
  expect([manager.attachments, running()]).toEqual([[], {}]);
});

test('a message sent with its uploads running shows at once, and its retry uploads only what is missing', async () => {
  const { composer, manager, service, channel, states } = await openUploads({ pendingUploadsEnabled: true });
  const newest = () => channel.messagePaginator.state.getLatestValue().items!.at(-1)!;
  await manager.uploadFile(makeLocalAttachment());
  const release = service.hold('upload');
  void manager.uploadFile(makeLocalAttachment());
  const sending = composer.send();
  expect(states()).toEqual([]);
  expect(newest()).toMatchObject({ status: 'sending', attachments: [{}, { localMetadata: {} }] });

  const mend = service.fail('upload');
  release();
  await expect(sending).rejects.toThrow();
  expect(newest().status).toBe('failed');
  expect(service.callsOf('sendMessage')).toEqual([]);

  mend();
  await channel.messageOperations.retry({ localMessage: newest() });
  expect(newest().status).toBe('received');
  expect(service.uploads).toHaveLength(3);
  expect(states()).toEqual([]);
});

test('deleting a message that is still uploading cancels the upload without a notice', async () => {
  const { composer, manager, service, channel, client, running } = await openUploads({
    pendingUploadsEnabled: true,
  });
  service.hold('upload');
  void manager.uploadFile(makeLocalAttachment());
  const sending = composer.send();
  const localMessage = channel.messagePaginator.latestMessage!;
  await Promise.allSettled([sending, channel.messageOperations.delete({ localMessage })]);
  expect(running()).toEqual({});
  expect(channel.messagePaginator.getItem(localMessage.id)).toBeUndefined();
  expect([...service.callsOf('sendMessage'), ...client.notifications.notifications]).toEqual([]);
});
