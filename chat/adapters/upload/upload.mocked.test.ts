/*
 * Tests the native upload from the interceptor down to the module, with a mocked native side that
 * reports progress through an event emitter. The first test runs the whole path against a real
 * test server, and the later ones take the parts, the adapter, the progress and the cancelling one
 * by one. `givePhone` registers its handler globally, so each call replaces the one that an
 * earlier test left behind.
 */
import { EventEmitter } from 'node:events';
import WebSocket from 'ws';
import { DravelChat, HttpInstance, type RequestConfig, toLocalAttachment } from '../../../clients/chat';
import type { NativeUploaderEvents, NativeUploaderModule } from '../../../platform';
import { startTestServer } from '../../../server/testing';
import { registerNativeHandlers } from '../../root/native/NativeHandlers';
import type { UploadSignal } from '../../root/native/types';
import {
  createNativeMultipartUpload,
  type NativeMultipartUploadOptions,
} from './createNativeMultipartUpload';
import { createNativeMultipartUploader } from './createNativeMultipartUploader';
import { installNativeMultipartAdapter, nativeMultipartHttpAdapter } from './installNativeMultipartAdapter';
import { getNativeMultipartParts } from './multipartParts';
import { createProgressReporter, getCompletionProgressCap } from './uploadProgress';

// Vitest lifts this above the imports, so the modules under test load these exports in place of
// the platform's. `eventsOfUploader` isn't among them, which is why `givePhone` has to pass an
// emitter of its own.
vi.mock('../../../platform', () => ({ ConversationList: null, pictures: {} }));

const EVENT = 'dravelMultipartUploadProgress';
/**
 * Kept under another name, because the first test replaces the global `FormData` while the native
 * side still needs a real form to post.
 */
const NodeForm = FormData;
/**
 * Has no `entries` method, so its pairs are read from `_parts`.
 */
const formOf = (..._parts: [string, unknown][]) => ({ _parts });
const FORM = formOf(['file', { uri: 'file:///a.jpg' }]);
const REQUEST = { headers: {}, method: 'POST', parts: [], uploadId: 'one', url: 'http://vinto.test/up' };

/** A made-up native side, registered as the adapters register a real one. */
function givePhone(options?: NativeMultipartUploadOptions) {
  const events = new EventEmitter();
  const eventEmitter: NativeUploaderEvents = {
    addListener(name, listener) {
      events.on(name, listener);
      return { remove: () => events.off(name, listener) };
    },
  };
  // Cancelling is set to fail, so every test that reaches it also checks that the uploader
  // swallows the rejection.
  const native = {
    cancelUpload: vi.fn(async () => Promise.reject(new Error('Gone already'))),
    uploadMultipart: vi.fn<NativeUploaderModule['uploadMultipart']>(async () => ({
      body: '{}',
      headers: [],
      status: 200,
    })),
  };
  const upload = createNativeMultipartUploader(native, { eventEmitter })!;
  registerNativeHandlers({
    multipartUpload: createNativeMultipartUpload({ ...options, uploadMultipart: upload }),
  });
  // The spread hands out the same mock functions that the uploader calls, so a test can change
  // their behaviour after the registration.
  return { ...native, events, upload };
}

afterEach(() => vi.unstubAllGlobals());

test("a phone's file reaches the real server through the native side, and a refusal is a failure", async () => {
  const server = await startTestServer();
  onTestFinished(() => server.close());
  const anna = await server.admit('Anna');
  const client = new DravelChat(await server.serviceKey(), { client: { baseURL: server.url, WebSocket } });
  await client.connectUser(anna, () => server.refresh(anna));
  onTestFinished(() => client.disconnectUser());

  const phone = givePhone();
  phone.uploadMultipart.mockImplementation(async (uploadId, url, method, headers, parts) => {
    const body = new NodeForm();
    for (const part of parts) {
      if (part.kind === 'text') body.append(part.fieldName, part.value);
      else
        body.append(
          part.fieldName,
          new Blob([`read from ${part.uri}`], { type: part.mimeType }),
          part.fileName,
        );
    }
    // Belongs to another upload. Without the comparison of ids it would add a 10 to the progress
    // list below.
    phone.events.emit(EVENT, { loaded: 1, total: 10, uploadId: 'another' });
    // The first report gives 50 percent. The second is complete at 10 of 10, but the default cap
    // holds it at 90 until the answer is in.
    for (const loaded of [5, 10]) phone.events.emit(EVENT, { loaded, total: 10, uploadId });
    // Takes away the phone's globals that `send` has set, so that this request leaves under the
    // real ones.
    vi.unstubAllGlobals();
    const answer = await fetch(url, {
      body,
      headers: headers.map(({ name, value }) => [name, value]),
      method,
    });
    return { body: await answer.text(), status: answer.status };
  });
  installNativeMultipartAdapter(client);

  const send = () => {
    // Set anew for each sending, because the native side above removes the globals in the middle
    // of an upload.
    vi.stubGlobal('navigator', { product: 'ReactNative' });
    vi.stubGlobal(
      'FormData',
      class {
        /**
         * Keeps the arguments of each `append` as one entry. `toPart` reads the first two, so a
         * third one does no harm.
         */
        _parts: unknown[] = [];
        append = (...entry: unknown[]) => this._parts.push(entry);
      },
    );
    const file = { name: 'Oma Käthe.txt', size: 0, type: 'text/plain', uri: 'file:///notes.txt' };
    return client.uploadManager.upload(toLocalAttachment(file));
  };
  const progress: unknown[] = [];
  client.uploadManager.state.subscribe(({ uploads }) =>
    progress.push(...Object.values(uploads).flatMap(({ uploadProgress }) => uploadProgress ?? [])),
  );

  const { asset_url = '' } = await send();
  // The stored text names the local address, which shows that the native side was given the file
  // by its address and that its body reached the server.
  expect(await (await fetch(new URL(asset_url, server.url))).text()).toBe('read from file:///notes.txt');
  expect(progress).toEqual([50, 90, 100]);
  expect(phone.events.listenerCount(EVENT)).toBe(0);

  // The adapter passes the 413 on as an ordinary response. Turning it into an error with the
  // server's text is the work of `http`.
  phone.uploadMultipart.mockResolvedValue({ body: '{"error":"The file is too large."}', status: 413 });
  await expect(send()).rejects.toThrow('The file is too large.');
});

// The map is read through its `entries` method, and its address '/' leaves no last segment, so the
// file name falls back to 'file'. A single entry that is neither a text nor a file with an address
// turns the whole form away, as with the blob and the null. A form of texts alone is turned away
// too.
test.each([
  [
    formOf(['name', 'x'], ['file', { type: 'image/jpeg', uri: 'file:///data/x/photo.jpg' }]),
    [
      { kind: 'text', value: 'x' },
      { fileName: 'photo.jpg', kind: 'file', mimeType: 'image/jpeg' },
    ],
  ],
  [new Map([['file', { contentType: 'a/b', uri: '/' }]]), [{ fileName: 'file', mimeType: 'a/b' }]],
  [formOf(['name', 'x']), undefined],
  [formOf(...FORM._parts, ['blob', { size: 3 }]), undefined],
  [formOf(...FORM._parts, ['nothing', null]), undefined],
  [{ cid: 'messaging:a' }, undefined],
  [['a list'], undefined],
  [undefined, undefined],
])('the body %j has the parts %j', (body, parts) => {
  expect({ parts: getNativeMultipartParts(body) }).toMatchObject({ parts });
});

test('a client is routed once, and only when the phone has an uploader', () => {
  const client = { http: new HttpInstance('http://vinto.test') };
  const intercept = vi.spyOn(client.http, 'addRequestInterceptor');
  // A missing module passes through both factories as undefined, so no handler comes out at the
  // end.
  expect(
    createNativeMultipartUpload({ uploadMultipart: createNativeMultipartUploader(null) }),
  ).toBeUndefined();
  registerNativeHandlers({ multipartUpload: null });
  installNativeMultipartAdapter(client);
  expect(intercept).not.toHaveBeenCalled();

  // The same client is tried again, which works because the attempt without an uploader left no
  // record. The second installation then finds the client recorded and adds no interceptor.
  givePhone();
  installNativeMultipartAdapter(client);
  installNativeMultipartAdapter(client);
  expect(intercept).toHaveBeenCalledOnce();
});

describe('the adapter', () => {
  // Calls the adapter directly, so a test can give it a body that the interceptor would not have
  // routed.
  const send = (config: RequestConfig) =>
    nativeMultipartHttpAdapter(new HttpInstance('http://vinto.test'), { data: FORM, url: '/up', ...config });

  test('hands the request on in the forms of the native side', async () => {
    const { uploadMultipart } = givePhone();
    const response = await send({
      headers: { toJSON: () => ({ absent: undefined, list: ['a', 'b'] }) },
      method: 'put',
      timeout: 500,
      uploadProgressOptions: { completionProgressCap: 50, intervalMs: 16 },
    });
    // The cap is applied on this side, so only `intervalMs` is handed on. The part's `mimeType` is
    // undefined here, which this comparison treats like a missing key.
    expect(uploadMultipart).toHaveBeenCalledWith(
      expect.stringMatching(/^dravel-upload-\d+-[\da-f]+$/),
      'http://vinto.test/up',
      'PUT',
      [{ name: 'list', value: 'a, b' }],
      [{ fieldName: 'file', fileName: 'a.jpg', kind: 'file', uri: 'file:///a.jpg' }],
      { intervalMs: 16 },
      500,
    );
    // The empty native header list becomes undefined in the uploader and an empty object in the
    // adapter. The missing status text becomes an empty one.
    expect([response.data, response.headers, response.statusText]).toEqual(['{}', {}, '']);
  });

  test('fails without a fitting body or an answer, and passes a native failure on', async () => {
    const failure = new Error('Broken pipe');
    givePhone().uploadMultipart.mockRejectedValue(failure);
    await expect(send({})).rejects.toBe(failure);
    await expect(send({ data: formOf() })).rejects.toThrow('the request body changed');
    // This handler exists but answers undefined, so it is the adapter's own check that fails and
    // not the uploader's.
    registerNativeHandlers({ multipartUpload: vi.fn() });
    await expect(send({})).rejects.toThrow('did not return a response');
  });

  test.each([
    ['PH://1', '/var/mobile/x.jpg?y=1#z', 'file:///var/mobile/x.jpg'],
    ['assets-library://1', 'content://x?y', 'content://x?y'],
    ['ph://1', '', 'ph://1'],
    ['ph://1', new Error('Deleted'), 'ph://1'],
    ['file:///a#1.jpg', '/other', 'file:///a#1.jpg'],
  ])('sends %s, found as %s, from %s', async (uri, found, sent) => {
    const getLocalAssetUri = async () => (found instanceof Error ? Promise.reject(found) : found);
    const { uploadMultipart } = givePhone({ getLocalAssetUri });
    await send({ data: formOf(['file', { uri }]) });
    expect(uploadMultipart.mock.calls[0]?.[4]).toMatchObject([{ uri: sent }]);
  });
});

describe('progress', () => {
  // Numbers outside the range are clamped to 0 and 100. What can't be read as a finite number,
  // such as blanks or a word, counts as no cap given and yields 90.
  test.each([
    [50, 50],
    ['50', 50],
    [150, 100],
    [-5, 0],
    [' ', 90],
    ['much', 90],
    [Infinity, 90],
  ])('a cap of %j counts as %i', (completionProgressCap, cap) =>
    expect(getCompletionProgressCap({ completionProgressCap })).toBe(cap),
  );

  // With a total of 1000 the cap is 900, so 950 counts as 900 and adds 400 bytes, and 1000 adds
  // none. A report that falls from 800 to 600 adds 0 rather than -200, and the next one at 700
  // counts from 600. A total of 0 gives no fraction, and a `loaded` that isn't a number counts as
  // 0.
  test.each([
    [
      1000,
      [500, 950, 1000],
      [
        { bytes: 500, progress: 0.5 },
        { bytes: 400, loaded: 900 },
        { bytes: 0, progress: 0.9 },
      ],
    ],
    [9000, [800, 600, 700], [{ bytes: 800 }, { bytes: 0 }, { bytes: 100 }]],
    [0, [Number.NaN, 7], [{ loaded: 0 }, { lengthComputable: false, loaded: 7, progress: undefined }]],
  ])('of %i, the reports %j are told once each', (total, reports, events) => {
    const listener = vi.fn();
    // One function under both names is called once for a report, because the listeners are held in
    // a set.
    const report = createProgressReporter({ onUploadProgress: listener, uploadProgress: listener });
    for (const loaded of reports) report?.({ loaded, total });
    expect(listener.mock.calls.flat()).toMatchObject(events);
  });
});

describe('cancelling', () => {
  const CANCELED = { __CANCEL__: true, code: 'ERR_CANCELED', name: 'CanceledError' };

  test('before the start never reaches the native side, nor does it after the end', async () => {
    const phone = givePhone();
    await expect(phone.upload({ ...REQUEST, signal: AbortSignal.abort() })).rejects.toMatchObject(CANCELED);
    expect(phone.uploadMultipart).not.toHaveBeenCalled();

    const late = new AbortController();
    await phone.upload({ ...REQUEST, signal: late.signal });
    // The finished upload has detached its handler by now, so this abort finds nothing to call.
    late.abort();
    expect(phone.cancelUpload).not.toHaveBeenCalled();
  });

  test.each(['answers', 'fails'])('holds when the native side then %s', async (outcome) => {
    const phone = givePhone();
    if (outcome === 'fails') phone.uploadMultipart.mockRejectedValue(new Error('Socket closed'));
    const controller = new AbortController();
    const upload = phone.upload({ ...REQUEST, onProgress() {}, signal: controller.signal });
    // The uploader runs without a pause up to its native call, so the upload has already started
    // when this abort comes.
    controller.abort();
    await expect(upload).rejects.toMatchObject(CANCELED);
    expect(phone.cancelUpload.mock.calls).toEqual([['one']]);
    expect(phone.events.listenerCount(EVENT)).toBe(0);
  });

  test("shares an older signal's one slot, and gives it back", async () => {
    const phone = givePhone();
    const onabort = vi.fn();
    // Has no `addEventListener`, which sends the uploader to the `onabort` slot.
    const signal: UploadSignal = { aborted: false, onabort };
    const upload = phone.upload({ ...REQUEST, signal });
    Object.assign(signal, { aborted: true });
    // The earlier handler hears both calls, but the native side is told once, because the first
    // call lowers `isRunning`.
    for (const _ of [1, 2]) signal.onabort?.(new Event('abort'));
    await expect(upload).rejects.toMatchObject(CANCELED);
    expect([onabort.mock.calls.length, phone.cancelUpload.mock.calls.length]).toEqual([2, 1]);
    expect(signal.onabort).toBe(onabort);
  });
});

test('a native side that answers nothing is a failure that says so', async () => {
  const phone = givePhone();
  // Here the native module itself resolves to nothing, so the uploader's check raises the error
  // before any adapter is involved.
  phone.uploadMultipart.mockResolvedValue(undefined as never);
  await expect(phone.upload(REQUEST)).rejects.toThrow('Native multipart upload did not return a response');
});
