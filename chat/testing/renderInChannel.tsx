import type { PropsWithChildren, ReactNode } from 'react';
import type { FakeService } from '../../clients/chat/testing';
import { Channel, type ChannelProps } from '../channel/screen/Channel';
import { connectClient } from './connectClient';
import { type RenderOptions, render } from './render';

export interface ChannelOptions {
  /** The family's group by default. */
  cid?: string;
  /** Properties of `Channel`. */
  props?: ChannelProps;
  service?: FakeService;
}

/** A loaded chat on the made-up service. Its `options` make `render` and `renderHook` draw inside its `Channel`. */
export async function openChannel({ cid, props, service }: ChannelOptions = {}) {
  const connected = await connectClient(service);
  const channel = await connected.open(cid);
  const wrapper = ({ children }: PropsWithChildren) => (
    <Channel channel={channel} {...props}>
      {children}
    </Channel>
  );
  return { ...connected, channel, options: { client: connected.client, wrapper } };
}

/** Draws `ui` inside the `Channel` of a loaded chat. */
export async function renderInChannel(
  ui: ReactNode,
  options: ChannelOptions & Omit<RenderOptions, 'client' | 'wrapper'> = {},
) {
  const opened = await openChannel(options);
  return { ...opened, ...render(ui, { ...options, ...opened.options }) };
}
