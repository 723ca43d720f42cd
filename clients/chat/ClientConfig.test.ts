import { ClientConfig } from './ClientConfig';

test('writing merges nested records, keeps an explicit false, and changes no earlier record', () => {
  const config = new ClientConfig({ channel: { messagePaginator: { pageSize: 10 } } });
  const before = config.getConfig('channel');
  config.setConfig('channel', { messagePaginator: { maxLoadedItems: 50 } });
  config.set({ messageComposer: { attachments: { pendingUploadsEnabled: false } } });
  config.set({ messageComposer: { attachments: { pendingUploadsEnabled: undefined } } });
  expect(config.getConfig('channel')).toEqual({ messagePaginator: { pageSize: 10, maxLoadedItems: 50 } });
  expect(config.getConfig('messageComposer')).toEqual({ attachments: { pendingUploadsEnabled: false } });
  expect(before).toEqual({ messagePaginator: { pageSize: 10 } });
});
