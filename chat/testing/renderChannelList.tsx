/*
 * Draws a channel list on a connected fake client and hands back the means to redraw it and to
 * find its rows. The client is connected and the paginator registered before the first draw, while
 * the pages may still be loading when the caller gets its result.
 */
import { page } from 'vitest/browser';
import { ChannelPaginator } from '../../clients/chat';
import type { FakeService } from '../../clients/chat/testing';
import { ChannelList, type ChannelListProps } from '../channel-list/list/ChannelList';
import { connectClient } from './connectClient';
import { type RenderOptions, render } from './render';

interface Options extends RenderOptions {
  props?: Partial<ChannelListProps>;
  service?: FakeService;
}

const texts = (testId: string) =>
  page
    .getByTestId(testId)
    .elements()
    .map(({ textContent }) => textContent);

/** Draws the list of the family's chats, or of those of `service`. It does not wait for the first page. */
export async function renderChannelList({ props, service, ...options }: Options = {}) {
  const setup = await connectClient(service);
  const { client } = setup;
  // Made once and used by every redraw, so a list that is left and entered again meets the same
  // paginator.
  const paginator = new ChannelPaginator({ client, id: 'test' });
  client.channelManager.insertPaginator({ paginator });
  const list = (more?: Partial<ChannelListProps>) => (
    <ChannelList paginator={paginator} {...props} {...more} />
  );
  const view = render(list(), { ...options, client });
  return {
    ...setup,
    leaveAndReturn() {
      // Drawing nothing unmounts the list, so the next draw mounts a new one.
      view.rerender(null);
      view.rerender(list());
    },
    redraw: (more?: Partial<ChannelListProps>) => view.rerender(list(more)),
    // Matches the whole title, so that 'Ann' does not also find 'Anna'.
    row: (title: string) =>
      page.getByTestId('channel-preview-button').filter({
        has: page.getByTestId('channel-preview-title').filter({ hasText: new RegExp(`^${title}$`) }),
      }),
    titles: () => texts('channel-preview-title'),
  };
}
